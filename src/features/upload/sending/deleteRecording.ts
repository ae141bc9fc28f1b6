import { holdLock } from '#base/locks.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { deleteStoredRecordings } from '#features/continuity/deleteStoredRecordings.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import { hasWholeFile, isBeingCaptured } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { syncLock } from '../copies/locks.ts';
import { isWithService } from '../copies/notices.ts';
import { currentPeriod } from '../copies/period.ts';
import { recordingsOf } from '../copies/soundOfMoment.ts';
import { uploadStatusOf } from '../copies/status.ts';
import { useRecordingUploadJobStore } from '../desktop/uploadJobStore.ts';
import { deleteWithUpload } from './discard.ts';

/** Deletes a recording. Throws if the service already has its audio, or is receiving its parts. */
async function deleteUnsent(localId: string): Promise<void> {
  const copy = await recordings.get(localId);
  if (!copy) throw new Error(t('recordingRecovery.unavailable'));
  const isAllowed =
    copy.ownerId === currentPeriod().ownerId && !isWithService(uploadStatusOf(copy));
  if (!isAllowed) throw new Error(t('timeline.queue.deleteFailed'));
  await deleteWithUpload(localId);
}

/**
 * How long to wait for the lock. After a failed upload, a window shows the error a little before it releases the lock.
 */
const patienceMs = 3000;

/**
 * Deletes a recording at the user's request. Throws while any window uploads the recording, because its moment may be
 * receiving the sound.
 */
export async function deleteRecording(localId: string): Promise<void> {
  const holding = holdLock(syncLock(localId));
  try {
    if (!(await withSoftTimeout(holding, patienceMs)))
      throw new Error(t('timeline.queue.deleteFailed'));
    await deleteUnsent(localId);
  } finally {
    void holding.then((letGo) => letGo());
  }
}

/** Deletes all copies for a moment. A conversation that was continued after a reload has several copies. */
async function deleteCopiesOf(momentId: number, ownerId: number): Promise<void> {
  for (const copy of await recordingsOf(ownerId)) {
    // Keep a running recording. At its end, the user decides whether it becomes a new moment.
    const isRunning = isBeingCaptured(copy) && !hasWholeFile(copy);
    if (copy.target?.momentId === momentId && !isRunning) await deleteWithUpload(copy.localId);
  }
  await deleteStoredRecordings(momentId, ownerId);
}

/** Deletes everything that this device has recorded for a moment that the user has deleted. */
export async function deleteRecordingsOfMoment(momentId: number): Promise<void> {
  const { ownerId } = currentPeriod();
  if (ownerId !== undefined) await deleteCopiesOf(momentId, ownerId);
  await useRecordingUploadJobStore.getState().deleteRecordingsOfMoment(momentId);
  await getLocalRecordingStore()?.deleteUploaded?.(momentId);
}
