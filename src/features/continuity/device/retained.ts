import { type DeviceRecording, hasEnded } from './deviceRecording.ts';
import {
  keptRecordingPrefix,
  type ManagedRecordingContinuityRecord,
  parseRecord,
} from './storedRecording.ts';

export interface RetainedRecordings<Recording> {
  recordings: Recording[];
  /** What is stored of these cannot be read. */
  damagedIds: string[];
}

/** The recordings of a user that this device still keeps. Fails when its storage cannot be looked through. */
export function readRetained<Recording extends DeviceRecording>(
  userId: number,
  restore: (record: ManagedRecordingContinuityRecord) => Recording,
  { isLenient = false } = {},
): RetainedRecordings<Recording> {
  const prefix = keptRecordingPrefix(userId);
  const retained: RetainedRecordings<Recording> = { recordings: [], damagedIds: [] };
  try {
    for (let index = 0; index < localStorage.length; index += 1) {
      const key = localStorage.key(index);
      if (!key?.startsWith(prefix)) continue;
      const id = key.slice(prefix.length);
      const recording = restored(parseRecord(id, localStorage.getItem(key)), restore);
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

function restored<Recording>(
  record: ManagedRecordingContinuityRecord | undefined,
  restore: (record: ManagedRecordingContinuityRecord) => Recording,
): Recording | undefined {
  try {
    return record && restore(record);
  } catch {
    return undefined;
  }
}

export const isUnfinished = ({ snapshot }: DeviceRecording): boolean => !hasEnded(snapshot);
