import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { recordings } from '../copies/copyStore.ts';
import { currentPeriod, periodGuard, retainedCaptures } from '../copies/period.ts';
import { nextRetry } from '../copies/retries.ts';
import { abortRecordingUpload } from '../service/calls.ts';
import { isUploadGone, mayPassLater } from '../service/retryable.ts';
import { cancelDelivery, scheduleDelivery } from './schedule.ts';

/**
 * Takes a recording from this device. It never waits for the upload: the end of an upload calls it, from within.
 */
export async function deleteLocalRecording(localId: string): Promise<void> {
  cancelDelivery(localId);
  await recordings.delete(localId);
  await currentPeriod().live.get(localId)?.release();
  retainedCaptures.delete(localId);
}

export async function abortUploadIfThere(uploadId: string, signal?: AbortSignal): Promise<void> {
  try {
    await abortRecordingUpload(uploadId, signal);
  } catch (failure) {
    if (!isUploadGone(failure)) throw failure;
  }
}

/** A file that was sent whole goes, too, unless a moment holds it. What the service refuses to end, it refuses for ever. */
export async function abortFileUpload(checkpoint?: UploadCheckpoint): Promise<void> {
  if (!checkpoint?.uploadId) return;
  await momentAssetsApi.abortUpload(checkpoint.uploadId).catch((failure: unknown) => {
    if (mayPassLater(failure)) throw failure;
  });
}

/** Throws a recording away, here and at the service. What cannot be done now is done as soon as it can. */
export async function discardRecording(localId: string): Promise<void> {
  const period = currentPeriod();
  const isCurrent = periodGuard();
  period.discarding.add(localId);
  cancelDelivery(localId);
  try {
    const copy = await recordings.change(localId, ({ ownerId }) =>
      ownerId === period.ownerId ? { discardPending: true } : undefined,
    );
    if (!copy || !isCurrent()) return;
    if (copy.recordingUploadId) await abortUploadIfThere(copy.recordingUploadId, period.end.signal);
    await abortFileUpload(copy.uploadCheckpoint);
    if (isCurrent()) await deleteLocalRecording(localId);
  } catch (failure) {
    if (!isCurrent()) return;
    const copy = await recordings.change(localId, (latest) => nextRetry(latest, failure, false));
    if (copy) scheduleDelivery(localId, copy.nextRetryAt!);
  } finally {
    // An upload that still runs must not write anything more. It may be what called this: nobody waits for it here.
    const end = () => void period.discarding.delete(localId);
    Promise.resolve(period.deliveries.get(localId)?.running).then(end, end);
  }
}
