/*
 * Brings an uploaded recording into its moment, then clears away what this device kept of it. The
 * manifest carries the progress: an asset makes attaching possible, and a stored moment id means
 * that only the clearing is left. The local copy is compared with what was sent both before
 * attaching and before deleting, and a mismatch sends the recording back to be uploaded anew.
 * Calls made through the work object keep each step tied to it.
 */
import { markPcmRecovered } from '#features/continuity/device/archivedRecordings.ts';
import { randomUuid } from '#base/random.ts';
import {
  addRecordedAudio,
  createRecordedMoment,
  isInMoment,
  MomentGoneError,
} from '../../recordedMoment.ts';
import { completeRecordingUploadRecovery } from '../../copies/complete.ts';
import { markRecordingUploadRecoveryActionRequired } from '../../copies/marks.ts';
import { orphanedRecordingPrefix } from '../../copies/records.ts';
import { loadRecordingUploadRecoverySource, type CopySource } from '../../copies/source.ts';
import { deleteLocalRecording } from '../device/discard.ts';
import { RecordingOwnerChangedError, SupersededRecordingBackupError } from '../failures.ts';
import { currentPeriod } from '../period.ts';
import type { SegmentedRecordingManifest } from '../device/records.ts';
import { leaveDeletedMoment } from '../device/retarget.ts';
import { scheduleSegmentedSync } from './schedule.ts';
import type { RecordingWork } from '../work.ts';
import { segmentedRetryDelay } from '../retries.ts';

/** Whether what was sent is all that the copy holds. */
function isWhatWasSent(source: CopySource, manifest: SegmentedRecordingManifest): boolean {
  const { multipartSource, uploadMode, asset } = manifest;
  if (multipartSource && multipartSource.recoveryId !== source.recoveryId) return false;
  const size =
    uploadMode === 'MULTIPART' || multipartSource
      ? manifest.multipartSizeBytes
      : manifest.capturedSizeBytes;
  // Without a recorded size there is nothing to compare, so it counts as a match. With 500 bytes
  // sent and 800 in the copy, only the same asset id still makes it one.
  return !size || source.file.size === size || (asset && source.assetId === asset.id) === true;
}

/** The copy may have grown after its upload had begun: then the longer one is sent, and this upload is forgotten. */
async function checkCopy(work: RecordingWork, manifest: SegmentedRecordingManifest): Promise<void> {
  const recoveryId = manifest.localBackupRecoveryId;
  if (!recoveryId) return;
  const source = await work.after(loadRecordingUploadRecoverySource(recoveryId));
  if (!source || isWhatWasSent(source, manifest)) return;
  const failure = new SupersededRecordingBackupError(
    'A newer complete recording is awaiting upload',
  );
  // All traces of the old upload go together, and the new key keeps the next upload from being
  // taken for this one.
  await work.update({
    recordingUploadId: undefined,
    asset: undefined,
    attachedMomentId: undefined,
    idempotencyKey: randomUuid(),
    phase: 'FAILED',
    directFallbackPending: true,
    error: failure.message,
  });
  currentPeriod().attached.delete(work.localId);
  await markRecordingUploadRecoveryActionRequired(recoveryId, failure);
  throw failure;
}

/** The moment has the audio: nothing of it is needed here any more. */
async function cleanUp(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
  momentId: number,
): Promise<void> {
  const { localId, ownerId, orphanedRecordingId, localBackupRecoveryId } = manifest;
  try {
    // The copy may have grown while the audio was being attached, so it is compared again before
    // anything is deleted.
    await checkCopy(work, manifest);
    currentPeriod().attached.set(localId, momentId);
    if (orphanedRecordingId && manifest.coversArchivedPcm)
      markPcmRecovered(ownerId, orphanedRecordingId);
    if (localBackupRecoveryId)
      await work.after(completeRecordingUploadRecovery(localBackupRecoveryId));
    await deleteLocalRecording(localId);
  } catch (failure) {
    // A longer copy must reach the caller, as its upload starts over. Other failures stay here,
    // because the moment already has the audio: the clearing is tried again later, unless the
    // owner has changed.
    if (failure instanceof SupersededRecordingBackupError) throw failure;
    if (!(failure instanceof RecordingOwnerChangedError))
      scheduleSegmentedSync(manifest, segmentedRetryDelay(manifest.retryRound + 1));
  }
}

/** Whether the user still has to agree that this becomes a moment of its own. */
export async function waitsForConsent(
  work: RecordingWork,
  { target, localBackupRecoveryId }: SegmentedRecordingManifest,
): Promise<boolean> {
  if (!target?.fallback?.idempotencyKey.startsWith(orphanedRecordingPrefix)) return false;
  const source =
    localBackupRecoveryId &&
    (await work.after(loadRecordingUploadRecoverySource(localBackupRecoveryId)));
  // A copy that cannot be found counts as not agreed to, so the recording waits.
  return !source || source.requiresNewMomentConfirmation;
}

/**
 * Brings an uploaded recording into its moment, and gives the id of that. Nothing while it is not known where it
 * belongs.
 */
export async function attachUploadedRecording(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
): Promise<number | undefined> {
  work.check();
  await checkCopy(work, manifest);
  // An earlier run got as far as attaching. Only the clearing is repeated, so the audio is not
  // added twice.
  if (manifest.attachedMomentId !== undefined) {
    await cleanUp(work, manifest, manifest.attachedMomentId);
    return manifest.attachedMomentId;
  }
  const { asset, target, attachmentTargetConfirmed } = manifest;
  if (!asset || !target || !attachmentTargetConfirmed) return undefined;
  if (await waitsForConsent(work, manifest)) return undefined;
  const { fallback, realtimeFinalized } = target;
  // A known moment comes first; a new one is created only where the target has none but offers a
  // fallback.
  const momentId =
    target.momentId ?? (fallback && (await work.after(createRecordedMoment(fallback))));
  if (momentId === undefined) return undefined;
  const whole = { name: manifest.filename, size: asset.size_bytes };
  // A page that is gone may have sent all of it from its memory.
  const isLeft = !currentPeriod().live.has(work.localId);
  try {
    // The moment is asked only for recordings that are not live in this page, and the audio is
    // recognised by file name and size.
    if (!(isLeft && (await work.after(isInMoment(momentId, whole)))))
      await work.after(addRecordedAudio(momentId, asset, realtimeFinalized));
  } catch (failure) {
    if (!(failure instanceof MomentGoneError)) throw failure;
    // Returning here skips the clearing, so a deleted moment does not take the local recording
    // with it.
    await work.after(leaveDeletedMoment(manifest, momentId));
    return undefined;
  }
  // Stored before the clearing, so that a run after a failure there finds the id and does not
  // attach again.
  const attached = await work.update({ attachedMomentId: momentId });
  await cleanUp(work, attached, momentId);
  return momentId;
}
