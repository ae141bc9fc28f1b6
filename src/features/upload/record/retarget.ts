/*
 * Moves recordings on this device away from a managed recording or a moment that is gone.
 * Detaching only rewrites the manifest: the managed id becomes the orphaned one, and the target
 * stays. When a moment was deleted, `retarget` first makes sure of a durable copy that knows the
 * uploaded asset, then points that copy at the fallback moment, and changes the manifest last. A
 * manifest that already carries the fallback key is taken as an earlier try and goes to
 * `finishRetarget`. A false result on the way means that some step was not stored.
 */
import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { markIncompleteMediaRecovery } from '#features/continuity/device/archivedRecordings.ts';
import { rememberRecordingUploadAsset, retargetRecordingUploadRecovery } from './changeCopy.ts';
import { type FallbackMoment, orphanedRecordingPrefix } from './copy.ts';
import { registerRecordingUploadRecovery } from './registerCopy.ts';
import { loadRecordingUploadRecoverySource } from './copySource.ts';
import { isOfRecording, recordingsOf } from './heldRecordings.ts';
import { partialTitle } from './partialTitle.ts';
import type { SegmentedRecordingManifest } from './pieces.ts';
import { segmentedRecordings } from './piecesDatabase.ts';
import { noRetry } from './retries.ts';

type Moment = Omit<FallbackMoment, 'idempotencyKey'>;

/** The service no longer knows the managed recording: its audio goes on alone. */
export async function detachSegmentedRecordingFromMissingContinuity(
  ownerId: number,
  recordingId: string,
): Promise<void> {
  // Only `recordingId` is compared, so a second run passes over recordings that are already
  // detached.
  const manifests = await recordingsOf(ownerId);
  for (const manifest of manifests.filter((each) => each.recordingId === recordingId)) {
    const { target, attachedMomentId, asset, directFallbackPending } = manifest;
    // Without a target, an attached moment or an asset, nothing would say where the audio belongs
    // once the managed id is cleared. The error ends the loop, but recordings detached before it
    // stay detached.
    if (!target?.momentId && !target?.fallback && !attachedMomentId && !asset)
      throw new Error('Recording recovery target is missing');
    // This comes before the update: afterwards `recordingId` is gone, and another run would no
    // longer find this manifest to mark it.
    if (directFallbackPending) markIncompleteMediaRecovery(ownerId, recordingId);
    await segmentedRecordings.updateManifest(manifest.localId, (latest) => ({
      recordingId: undefined,
      orphanedRecordingId: recordingId,
      coversArchivedPcm: !latest.directFallbackPending,
      ...noRetry,
    }));
  }
}

/** A recording that was uploaded but has no copy here: an empty one stands for it, so that the user can decide. */
async function registerUploadedAsset(
  { ownerId, localId, filename, mimeType, durationMs, asset }: SegmentedRecordingManifest,
  deletedMomentId: number,
): Promise<string | undefined> {
  // An empty file is accepted only because the asset goes with it. The copy's id follows from
  // `localId`, so another try meets the same copy instead of making a second one. Seconds are
  // rounded up and are at least 1: 1500 ms gives 2, and 0 gives 1.
  const { recoveryId, durable } = await registerRecordingUploadRecovery({
    ownerId,
    momentId: deletedMomentId,
    file: new File([], filename, { type: mimeType }),
    durationSec: Math.max(1, Math.ceil(durationMs / 1000)),
    asset,
    state: 'ACTION_REQUIRED',
    segmentedLocalId: localId,
  });
  // A copy that only memory holds would not outlive the page, so it counts as none and the callers
  // give up.
  return durable ? recoveryId : undefined;
}

async function rememberAsset(
  recoveryId: string,
  { asset }: SegmentedRecordingManifest,
): Promise<boolean> {
  if (!asset) return true;
  const source = await loadRecordingUploadRecoverySource(recoveryId);
  return source?.assetId === asset.id || rememberRecordingUploadAsset(recoveryId, asset);
}

/** An earlier try may have ended half-way. What the user has decided since stays. */
async function finishRetarget(
  manifest: SegmentedRecordingManifest,
  recordingId: string,
  deletedMomentId: number,
): Promise<boolean> {
  const { localId, ownerId, asset, target, directFallbackPending } = manifest;
  if (manifest.coversArchivedPcm === false) markIncompleteMediaRecovery(ownerId, recordingId);
  let localBackupRecoveryId = manifest.localBackupRecoveryId;
  if (asset && !localBackupRecoveryId) {
    localBackupRecoveryId = await registerUploadedAsset(manifest, deletedMomentId);
    if (!localBackupRecoveryId) return false;
    const isCopyRetargeted = await retargetRecordingUploadRecovery(localBackupRecoveryId, {
      ownerId,
      expectedMomentId: deletedMomentId,
      fallbackMoment: target!.fallback!,
    });
    if (!isCopyRetargeted) return false;
  }
  if (localBackupRecoveryId && !(await rememberAsset(localBackupRecoveryId, manifest)))
    return false;
  const changes = { localBackupRecoveryId, directFallbackPending };
  // The change is never empty, so undefined here means that the manifest has been deleted
  // meanwhile.
  return (await segmentedRecordings.updateManifest(localId, () => changes)) !== undefined;
}

/** Points one recording, with its copy, at the moment that it becomes. Whether all of that is stored. */
async function retarget(
  manifest: SegmentedRecordingManifest,
  recordingId: string,
  deletedMomentId: number,
  moment: Moment,
): Promise<boolean> {
  const { localId, ownerId, target, asset, localBackupDurable, directFallbackPending } = manifest;
  if (manifest.attachedMomentId === deletedMomentId) return true;
  // The key depends on `localId` alone and is the same in every run, which is how the next check
  // recognises a manifest that was already retargeted.
  const idempotencyKey = orphanedRecordingPrefix + localId;
  if (target?.momentId === undefined && target?.fallback?.idempotencyKey === idempotencyKey)
    return finishRetarget(manifest, recordingId, deletedMomentId);
  const isOfAnother = target?.momentId !== undefined && target.momentId !== deletedMomentId;
  // A recording that points at another moment is left alone. One with neither an asset nor a
  // durable copy is refused too, as nothing lasting could stand for it at the new moment.
  if (isOfAnother || !(asset || localBackupDurable)) return false;

  if (directFallbackPending) markIncompleteMediaRecovery(ownerId, recordingId);
  // Without a durable copy there must be an asset, by the check above, so an empty copy can stand
  // for it.
  const localBackupRecoveryId = localBackupDurable
    ? manifest.localBackupRecoveryId
    : await registerUploadedAsset(manifest, deletedMomentId);
  if (!localBackupRecoveryId || !(await rememberAsset(localBackupRecoveryId, manifest)))
    return false;
  const title = directFallbackPending ? await partialTitle(moment.title) : moment.title;
  const fallback = { ...moment, title, idempotencyKey };
  const isCopyRetargeted = await retargetRecordingUploadRecovery(localBackupRecoveryId, {
    ownerId,
    expectedMomentId: deletedMomentId,
    fallbackMoment: fallback,
    force: target === undefined,
  });
  if (!isCopyRetargeted) return false;
  // Much was awaited since `manifest` was read, so it is compared again inside the write. If it
  // has another managed recording or another moment by now, or is to be discarded, nothing is
  // written and the result is false.
  const changed = await segmentedRecordings.updateManifest(localId, (latest) => {
    const momentId = latest.target?.momentId;
    const isSame =
      latest.recordingId === manifest.recordingId &&
      (momentId === undefined || momentId === deletedMomentId);
    if (!isSame || latest.discardPending) return undefined;
    return {
      recordingId: undefined,
      orphanedRecordingId: recordingId,
      coversArchivedPcm: !directFallbackPending,
      localBackupRecoveryId,
      target: { fallback, realtimeFinalized: false },
      attachmentTargetConfirmed: true,
      directFallbackPending,
      ...noRetry,
    };
  });
  return changed !== undefined;
}

/** The recording has arrived, but its moment is gone: the user says whether it becomes another one. */
export async function leaveDeletedMoment(
  manifest: SegmentedRecordingManifest,
  deletedMomentId: number,
): Promise<void> {
  // A recording that no managed one owns uses its own `localId` as the orphaned id.
  const { recordingId = manifest.localId, target, filename, startedAt } = manifest;
  const title = target?.fallback?.title ?? nameWithoutExtension(filename);
  const moment = { title, occurredAt: startedAt };
  if (!(await retarget(manifest, recordingId, deletedMomentId, moment)))
    throw new Error('Recording target could not be changed');
}

/** The moment of the managed recording was deleted: its audio becomes another one, if the user agrees. */
export async function retargetSegmentedRecordingFromDeletedMoment(
  ownerId: number,
  recordingId: string,
  deletedMomentId: number,
  moment: Moment,
): Promise<boolean> {
  // Orphaned ids match as well, so recordings that an earlier call has retargeted come back here
  // and are finished.
  const manifests = (await recordingsOf(ownerId)).filter(isOfRecording(recordingId));
  if (manifests.length === 0) return false;
  // The first failure ends the loop. Those done before it stay changed, and a repeated call
  // recognises them by their key.
  for (const manifest of manifests)
    if (!(await retarget(manifest, recordingId, deletedMomentId, moment))) return false;
  return true;
}
