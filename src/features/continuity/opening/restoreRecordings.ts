import { restoreLostRecords } from '#base/backups.ts';
import { recordingPointerKey } from '#features/recorder/conference/recoveryPointer.ts';
import { keptRecordingPrefix } from '../device/storedRecording.ts';
import { associationPrefix } from './associations.ts';

/** Brings back the recordings of a user that local storage has lost, with the broadcasts that they belong to. */
export async function restoreRecordings(userId: number): Promise<void> {
  const lost = [keptRecordingPrefix(userId), associationPrefix(userId), recordingPointerKey];
  await Promise.all(lost.map(restoreLostRecords));
}
