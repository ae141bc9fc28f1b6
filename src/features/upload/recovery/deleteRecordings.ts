import { deleteBackup } from '#base/backups.ts';
import { storedKeys, storedText } from '#base/stored.ts';
import { prunePcmFrames } from '#features/continuity/device/pruneFrames.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import { associationPrefix } from '#features/continuity/opening/associations.ts';
import { restoreRecordings } from '#features/continuity/opening/restoreRecordings.ts';
import { deleteNativeRecorderSessions } from '#features/microphone/native/deleteSessions.ts';
import { deleteCheckpointsOf } from '#features/realtime/checkpoints/keepCheckpoint.ts';
import { forgetRecordingPointerOf } from '#features/recorderState/conference/recoveryPointer.ts';
import { areRecordingsSafe } from '#features/recorderState/localCommits.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { recordings } from '../copies/copyStore.ts';
import { storedFiles } from '../copies/fileDatabase.ts';
import { deleteLocalRecording } from '../sending/discard.ts';

async function deleteRecordings(userId: number): Promise<void> {
  for (const { localId, ownerId } of await recordings.getAll())
    if (ownerId === userId) await deleteLocalRecording(localId);
}

/** Deletes files whose record is missing, because a full disk has refused it. */
async function deleteFiles(userId: number): Promise<void> {
  for (const { recoveryId, ownerId } of await storedFiles.getAll())
    if (ownerId === userId) await storedFiles.delete(recoveryId);
}

async function deleteLiveSound(userId: number): Promise<void> {
  // Restore the recordings from their backups first. Otherwise the backups would bring them back later.
  await restoreRecordings(userId);
  const prefix = keptRecordingPrefix(userId);
  const recordings = storedKeys(prefix);
  for (const key of recordings) await prunePcmFrames(key.slice(prefix.length));
  for (const key of [...recordings, ...storedKeys(associationPrefix(userId))]) {
    await deleteBackup(key);
    storedText(key).remove();
  }
  forgetRecordingPointerOf(userId);
}

/** Deletes all recordings of a user whose account was deleted. They could never be uploaded or played again. */
export async function deleteRecordingsOf(userId: number): Promise<void> {
  // Wait until the sound of an interrupted recording has been written to the disk.
  await areRecordingsSafe();
  const outcomes = await Promise.allSettled([
    deleteRecordings(userId),
    deleteFiles(userId),
    deleteLiveSound(userId),
    deleteCheckpointsOf(userId),
    getLocalRecordingStore()?.deleteAllOf?.(String(userId)),
    deleteNativeRecorderSessions(userId),
  ]);
  // The caller tries again later.
  const failed = outcomes.find((outcome) => outcome.status === 'rejected');
  if (failed) throw failed.reason;
}
