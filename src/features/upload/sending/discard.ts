import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { releaseClaim } from '../copies/captureClaim.ts';
import { recordings } from '../copies/copyStore.ts';
import { currentPeriod, periodGuard } from '../copies/period.ts';
import { retainedCaptures } from '../copies/retainedCaptures.ts';
import { countFailedRequest } from '../copies/retries.ts';
import { abortRecordingUpload } from '../service/calls.ts';
import { isUploadGone, mayPassLater } from '../service/retryable.ts';
import { cancelDelivery, runningDeliveries, scheduleDelivery } from './schedule.ts';

/**
 * Deletes a recording from this device. This doesn't wait for a running upload, because the upload itself may have
 * called this function.
 */
export async function deleteLocalRecording(localId: string): Promise<void> {
  cancelDelivery(localId);
  await recordings.delete(localId);
  await releaseClaim(localId);
  retainedCaptures.delete(localId);
}

export async function abortUploadIfThere(uploadId: string, signal?: AbortSignal): Promise<void> {
  try {
    await abortRecordingUpload(uploadId, signal);
  } catch (failure) {
    if (!isUploadGone(failure)) throw failure;
  }
}

/** Ends the upload of a whole file. Throws only if another attempt may succeed later. */
export async function abortFileUpload(checkpoint?: UploadCheckpoint): Promise<void> {
  if (!checkpoint?.uploadId) return;
  await momentAssetsApi.abortUpload(checkpoint.uploadId).catch((failure: unknown) => {
    if (mayPassLater(failure)) throw failure;
  });
}

/**
 * Marks a recording as being deleted, which stops its upload. Returns a function that removes the mark once the running
 * upload has ended.
 */
function stopUpload(localId: string): () => void {
  const { discarding } = currentPeriod();
  const deliveries = runningDeliveries();
  discarding.add(localId);
  cancelDelivery(localId);
  return () => {
    const removeMark = () => void discarding.delete(localId);
    Promise.resolve(deliveries.get(localId)?.running).then(removeMark, removeMark);
  };
}

async function discardLater(localId: string, failure: unknown): Promise<void> {
  const copy = await recordings.change(localId, (latest) =>
    countFailedRequest(latest, failure, false),
  );
  if (copy) scheduleDelivery(localId, copy.nextRetryAt!);
}

/** Deletes a recording from this device and from the service. If that fails, it is tried again later. */
export async function deleteWithUpload(localId: string): Promise<void> {
  const { ownerId, end } = currentPeriod();
  const isCurrent = periodGuard();
  const removeMark = stopUpload(localId);
  try {
    const copy = await recordings.change(localId, (latest) =>
      latest.ownerId === ownerId ? { discardPending: true } : undefined,
    );
    if (!copy || !isCurrent()) return;
    if (copy.recordingUploadId) await abortUploadIfThere(copy.recordingUploadId, end.signal);
    await abortFileUpload(copy.uploadCheckpoint);
    if (isCurrent()) await deleteLocalRecording(localId);
  } catch (failure) {
    if (isCurrent()) await discardLater(localId, failure);
  } finally {
    // Don't wait for the running upload, because the upload itself may have called this function.
    removeMark();
  }
}
