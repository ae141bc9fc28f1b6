import { isMiniProgram } from '#hosts/miniProgram.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { isStopping } from '../lostRecording.ts';
import type { KeptRecording } from './keptRecording.ts';
import { defaults } from './newRecording.ts';
import { messagesOf } from './recordJson.ts';
import { keptRecordingPrefix, parseRecord, type StoredRecording } from './storedRecording.ts';

/* Reads recordings without a lock. Another page may be changing them. */

export interface RetainedRecordings {
  recordings: KeptRecording[];
  /** The ids of recordings whose stored record can't be read. */
  damagedIds: string[];
}

/** Reads a stored recording. Keeps the fields of newer versions. Throws if the record is damaged. */
export function fromRecord(record: StoredRecording, endAfterPageLoss: boolean): KeptRecording {
  const messages = messagesOf(record);
  const { segment, cursor } = messages;
  if (!segment || !cursor || typeof record.startedAt !== 'number')
    throw new Error('Stored recording is damaged');
  const recording = {
    ...defaults,
    endAfterPageLoss,
    ...valuesForOlderVersions(record, messages),
    ...record,
    ...messages,
    segment,
    cursor,
    startedAt: record.startedAt,
    generation: BigInt((record.generation as string | undefined) ?? 0),
    transportSequence: BigInt((record.transportSequence as string | undefined) ?? cursor.sequence),
  };
  // If the page was lost during the stop, its last sound may be missing.
  const lacksEnd = isStopping(recording) && !recording.captureSealed;
  return { ...recording, audioIncomplete: recording.audioIncomplete || lacksEnd };
}

/** Returns what older versions didn't store, because it followed from other fields. */
const valuesForOlderVersions = (
  { orphanedMomentId }: StoredRecording,
  { pendingControl, start }: Partial<KeptRecording>,
) => ({
  stopRequested: pendingControl?.action === RecordingControlAction.STOP,
  recoveryOnly: orphanedMomentId !== undefined,
  liveTranscriptionOnly: start?.recordingContext?.liveTranscriptionOnly ?? false,
});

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
