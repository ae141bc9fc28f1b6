import { restoreLostRecords } from '#base/backups.ts';
import { recordingPointerKey } from '#features/recorderState/conference/recoveryPointer.ts';
import type { KeptRecording } from '../device/keptRecording.ts';
import { keptRecordingPrefix } from '../device/storedRecording.ts';
import { associationPrefix } from './associations.ts';

/** A damaged record is older than any other. */
function savedAt(record: string): number {
  try {
    return Number((JSON.parse(record) as Partial<KeptRecording>).elapsedClockTime ?? 0);
  } catch {
    return -1;
  }
}

/**
 * Brings back what local storage has lost of a user's recordings, with the broadcasts that they belong to. A killed browser
 * may have written down the middle of a recording, but not its end.
 */
export async function restoreRecordings(userId: number): Promise<void> {
  await Promise.all([
    restoreLostRecords(
      keptRecordingPrefix(userId),
      (backup, stored) => savedAt(backup) > savedAt(stored),
    ),
    restoreLostRecords(associationPrefix(userId)),
    restoreLostRecords(recordingPointerKey),
  ]);
}
