import { abortRecordingUpload } from '../service/calls.ts';
import { isUploadGone } from '../service/retryable.ts';
import { currentPeriod, periodGuard, retainedCaptures } from '../record/period.ts';
import { cancelDelivery, scheduleDelivery } from './schedule.ts';
import { segmentedRecordings } from '../record/piecesDatabase.ts';
import { nextRetry } from '../record/retries.ts';

/**
 * Takes a recording from this device. It never waits for the upload: the end of an upload calls it, from within.
 */
export async function deleteLocalRecording(localId: string): Promise<void> {
  cancelDelivery(localId);
  await segmentedRecordings.deleteRecording(localId);
  currentPeriod().live.delete(localId);
  retainedCaptures.delete(localId);
}

export async function abortUploadIfThere(uploadId: string, signal?: AbortSignal): Promise<void> {
  try {
    await abortRecordingUpload(uploadId, signal);
  } catch (failure) {
    if (!isUploadGone(failure)) throw failure;
  }
}

/** Throws a recording away, here and at the service. What cannot be done now is done as soon as it can. */
export async function discardSegmentedRecording(localId: string): Promise<void> {
  const period = currentPeriod();
  const isCurrent = periodGuard();
  period.discarding.add(localId);
  cancelDelivery(localId);
  try {
    const manifest = await segmentedRecordings
      .updateManifest(localId, ({ ownerId }) =>
        ownerId === period.ownerId ? { discardPending: true } : undefined,
      )
      // A full disk takes no note, but lets go of what it holds.
      .catch(() => segmentedRecordings.getManifest(localId));
    if (!manifest || manifest.ownerId !== period.ownerId || !isCurrent()) return;
    if (manifest.recordingUploadId)
      await abortUploadIfThere(manifest.recordingUploadId, period.end.signal);
    if (isCurrent()) await deleteLocalRecording(localId);
  } catch (failure) {
    if (!isCurrent()) return;
    const manifest = await segmentedRecordings.updateManifest(localId, (latest) => ({
      discardPending: true,
      ...nextRetry(latest, failure),
    }));
    if (manifest) scheduleDelivery(localId, manifest.nextRetryAt!);
  } finally {
    // An upload that still runs must not write anything more. It may be what called this: nobody waits for it here.
    const end = () => void period.discarding.delete(localId);
    Promise.resolve(period.deliveries.get(localId)?.running).then(end, end);
  }
}
