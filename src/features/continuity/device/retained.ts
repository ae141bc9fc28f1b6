import { ManagedRecording } from '../managedRecording.ts';
import { keptRecordingPrefix, parseRecord } from './storedRecording.ts';
import { hasEnded } from '../lostRecording.ts';

export interface RetainedRecordings {
  recordings: ManagedRecording[];
  /** The ids of recordings whose stored record can't be read. */
  damagedIds: string[];
}

/**
 * Returns all recordings of a user that this device still stores. Throws if local storage can't be read, unless
 * `isLenient` is set.
 */
export function readRetained(userId: number, { isLenient = false } = {}): RetainedRecordings {
  const prefix = keptRecordingPrefix(userId);
  const retained: RetainedRecordings = { recordings: [], damagedIds: [] };
  try {
    for (let index = 0; index < localStorage.length; index += 1) {
      const key = localStorage.key(index);
      if (!key?.startsWith(prefix)) continue;
      const id = key.slice(prefix.length);
      const managed = restore(userId, id, localStorage.getItem(key));
      if (managed) retained.recordings.push(managed);
      else retained.damagedIds.push(id);
    }
  } catch (failure) {
    if (!isLenient) {
      for (const managed of retained.recordings) managed.dispose();
      throw failure;
    }
  }
  return retained;
}

function restore(userId: number, id: string, stored: string | null) {
  try {
    const record = parseRecord(id, stored);
    return record && new ManagedRecording(userId, 0, record);
  } catch {
    return undefined;
  }
}

/**
 * Returns the recordings of a user that this device still stores and can read. Those that have ended are included only
 * with `withEnded`.
 */
export function retainedRecordings(userId: number, { withEnded = false } = {}): ManagedRecording[] {
  const { recordings } = readRetained(userId, { isLenient: true });
  return withEnded ? recordings : recordings.filter(({ snapshot }) => !hasEnded(snapshot));
}

/** Deletes the stored recordings of a moment, except those that a page still controls. */
export async function forgetRetainedOf(momentId: number, userId: number): Promise<void> {
  for (const managed of retainedRecordings(userId, { withEnded: true })) {
    if (managed.kept.momentId === momentId && (await managed.hold())) await managed.forget();
    managed.dispose();
  }
}
