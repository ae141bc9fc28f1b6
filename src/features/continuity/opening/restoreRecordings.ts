import { restoreLostRecords } from '#base/backups.ts';
import { recordingPointerKey } from '#features/recorderState/conference/recoveryPointer.ts';
import type { KeptRecording } from '../device/keptRecording.ts';
import { keptRecordingPrefix } from '../device/storedRecording.ts';
import { associationPrefix } from './associations.ts';

/** Returns when the record was saved. A damaged record counts as older than any other. */
function savedAt(record: string): number {
  try {
    return Number((JSON.parse(record) as Partial<KeptRecording>).elapsedClockTime ?? 0);
  } catch {
    return -1;
  }
}

/** Restores recordings that local storage has lost, and their associations with broadcasts, from the backup. */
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
