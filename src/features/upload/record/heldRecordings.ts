/*
 * Finds out what audio a user's recordings still have on this device. Both questions start from
 * `recordingsOf`: playback follows a manifest to its backup copy, while the check for audio trusts
 * the manifests first and reads the pieces only if none of them tells of any.
 */
import { loadRecordingUploadRecoverySource, type CopySource } from './copySource.ts';
import { currentPeriod } from './period.ts';
import type { SegmentedRecordingManifest } from './pieces.ts';
import { segmentedRecordings, waitForSegmentedWrites } from './piecesDatabase.ts';

/** What this device holds for a user and does not throw away. */
export async function recordingsOf(ownerId: number): Promise<SegmentedRecordingManifest[]> {
  // Writes still on their way must land first, or the manifests read below would lack them.
  await waitForSegmentedWrites();
  const { discarding } = currentPeriod();
  return (await segmentedRecordings.getAllManifests()).filter(
    (manifest) =>
      manifest.ownerId === ownerId && !manifest.discardPending && !discarding.has(manifest.localId),
  );
}

/**
 * Either id will do, so a recording is also found by the one kept as `orphanedRecordingId`.
 */
export const isOfRecording =
  (managedId: string) =>
  ({ recordingId, orphanedRecordingId }: SegmentedRecordingManifest): boolean =>
    recordingId === managedId || orphanedRecordingId === managedId;

/** The copy that a moment can play while the service has none. */
export async function loadSegmentedRecordingPlayback(
  ownerId: number,
  momentId: number,
): Promise<CopySource | undefined> {
  const manifest = (await recordingsOf(ownerId)).find(
    ({ target, localBackupRecoveryId }) => target?.momentId === momentId && localBackupRecoveryId,
  );
  const source =
    manifest && (await loadRecordingUploadRecoverySource(manifest.localBackupRecoveryId!));
  // A copy that names no moment yet is accepted, because the manifest's target already ties it to
  // this one. Asked for 7, a copy with 7 or none passes, and one with 8 does not.
  const isIts =
    source?.ownerId === ownerId &&
    source.file.size > 0 &&
    (source.momentId === undefined || source.momentId === momentId);
  return isIts ? source : undefined;
}

/**
 * One sign is enough, and counts of 0 are none. The phases FINALIZING and COMPLETED count even
 * when every number is still 0.
 */
const saysThatItHoldsAudio = (manifest: SegmentedRecordingManifest): boolean =>
  manifest.asset !== undefined ||
  manifest.attachedMomentId !== undefined ||
  manifest.localBackupDurable ||
  Boolean(manifest.capturedSizeBytes) ||
  manifest.multipartSizeBytes > 0 ||
  manifest.expectedSegmentCount > 0 ||
  manifest.durationMs > 0 ||
  manifest.phase === 'FINALIZING' ||
  manifest.phase === 'COMPLETED';

/**
 * Looks at the stored blobs themselves; an entry without a blob, or with an empty one, does not
 * count.
 */
async function holdsPieces({ localId }: SegmentedRecordingManifest): Promise<boolean> {
  const pieces = await Promise.all([
    segmentedRecordings.getSegments(localId),
    segmentedRecordings.getMultipartParts(localId),
    segmentedRecordings.getPrimaryChunks(localId),
  ]);
  return pieces.flat().some(({ blob }) => blob !== undefined && blob.size > 0);
}

/** Whether this device holds any audio of a managed recording. */
export async function hasRecoverableSegmentedRecordingMedia(
  ownerId: number,
  recordingId: string,
): Promise<boolean> {
  const manifests = (await recordingsOf(ownerId)).filter(isOfRecording(recordingId));
  if (manifests.some(saysThatItHoldsAudio)) return true;
  // Without a matching manifest the list is empty, and the answer is false.
  return (await Promise.all(manifests.map(holdsPieces))).some(Boolean);
}
