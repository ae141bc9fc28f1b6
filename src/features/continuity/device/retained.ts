import { hasEnded, ManagedRecordingContinuity } from '../managedRecording.ts';
import { keptRecordingPrefix, parseRecord } from './storedRecording.ts';

export interface RetainedRecordings {
  recordings: ManagedRecordingContinuity[];
  /** What is stored of these cannot be read. */
  damagedIds: string[];
}

/** All recordings of a user that this device still keeps. Fails when its storage cannot be looked through. */
export function readRetained(userId: number, { isLenient = false } = {}): RetainedRecordings {
  const prefix = keptRecordingPrefix(userId);
  const retained: RetainedRecordings = { recordings: [], damagedIds: [] };
  try {
    for (let index = 0; index < localStorage.length; index += 1) {
      const key = localStorage.key(index);
      if (!key?.startsWith(prefix)) continue;
      const id = key.slice(prefix.length);
      const recording = restore(userId, id, localStorage.getItem(key));
      if (recording) retained.recordings.push(recording);
      else retained.damagedIds.push(id);
    }
  } catch (failure) {
    if (!isLenient) {
      for (const recording of retained.recordings) recording.dispose();
      throw failure;
    }
  }
  return retained;
}

function restore(userId: number, id: string, stored: string | null) {
  try {
    const record = parseRecord(id, stored);
    return record && new ManagedRecordingContinuity(userId, 0, record);
  } catch {
    return undefined;
  }
}

/** The recordings of a user that this device still keeps, as far as they can be read. */
export function retainedRecordings(
  userId: number,
  { withEnded = false } = {},
): ManagedRecordingContinuity[] {
  const { recordings } = readRetained(userId, { isLenient: true });
  return withEnded ? recordings : recordings.filter(({ snapshot }) => !hasEnded(snapshot));
}
