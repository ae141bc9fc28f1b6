import { isMiniProgram } from '#hosts/miniProgram.ts';
import { fromRecord, type KeptRecording } from './keptRecording.ts';
import { keptRecordingPrefix, parseRecord } from './storedRecording.ts';

/* Reads recordings without a lock. Another page may be changing them. */

export interface RetainedRecordings {
  recordings: KeptRecording[];
  /** The ids of recordings whose stored record can't be read. */
  damagedIds: string[];
}

/** Returns a recording that this device still stores. Undefined if there is none, or if its record is damaged. */
export function readRecording(userId: number, id: string): KeptRecording | undefined {
  try {
    const record = parseRecord(id, localStorage.getItem(keptRecordingPrefix(userId) + id));
    return record && fromRecord(record, isMiniProgram());
  } catch {
    return undefined;
  }
}

/** Returns all recordings of a user that this device still stores. Throws if local storage can't be read. */
export function readRetained(userId: number): RetainedRecordings {
  const prefix = keptRecordingPrefix(userId);
  const retained: RetainedRecordings = { recordings: [], damagedIds: [] };
  for (let index = 0; index < localStorage.length; index += 1) {
    const key = localStorage.key(index);
    if (!key?.startsWith(prefix)) continue;
    const id = key.slice(prefix.length);
    const recording = readRecording(userId, id);
    if (recording) retained.recordings.push(recording);
    else retained.damagedIds.push(id);
  }
  return retained;
}

/** Returns the recordings of a user that this device still stores and can read, including those that have ended. */
export function storedRecordings(userId: number): KeptRecording[] {
  try {
    return readRetained(userId).recordings;
  } catch {
    return [];
  }
}
