/*
 * Builds one file from the stored parts of a sealed multipart recording and registers it as a
 * local copy. The manifest is the shared state: it tells whether the parts are complete, then
 * takes the copy's id and whether that copy is durable. A durable copy ends later calls early.
 */
import { registerRecordingUploadRecovery } from '../../copies/register.ts';
import { areWholeParts, fileOf } from './assemble.ts';
import type { SegmentedRecordingManifest } from './records.ts';
import { dropUploadedPartBlobs, segmentedRecordings } from './segmentedDatabase.ts';

async function assembleMultipartRecordingFile(manifest: SegmentedRecordingManifest): Promise<File> {
  const { localId, uploadMode, multipartSealed, multipartPartCount } = manifest;
  if (uploadMode !== 'MULTIPART' || !multipartSealed)
    throw new Error('Continuous recording data is unavailable');
  const parts = await segmentedRecordings.getMultipartParts(localId);
  // The count catches parts missing from the end, such as two stored where the manifest says
  // three.
  if (parts.length !== multipartPartCount || !areWholeParts(parts))
    throw new Error('Continuous recording data is incomplete');
  return fileOf(
    parts.map(({ blob }) => blob!),
    manifest,
  );
}

/** Keeps a copy of a recording that is complete here, so that the user sees it and can play it. */
export async function registerContinuousLocalBackup(
  manifest: SegmentedRecordingManifest,
): Promise<void> {
  const { localId, ownerId, target, durationMs } = manifest;
  if (manifest.localBackupDurable || !target) return;
  // Started seconds count in full: 61200 ms become 62, and 0 ms still give 1.
  const { recoveryId, durable } = await registerRecordingUploadRecovery({
    ownerId,
    momentId: target.momentId,
    fallbackMoment: target.fallback,
    realtimeFinalized: target.realtimeFinalized,
    file: await assembleMultipartRecordingFile(manifest),
    durationSec: Math.max(1, Math.ceil(durationMs / 1000)),
    segmentedLocalId: localId,
  });
  await segmentedRecordings.updateManifest(localId, () => ({
    localBackupRecoveryId: recoveryId,
    localBackupDurable: durable,
  }));
  // Comes after the manifest names the copy, and only where that is durable.
  if (durable) await dropUploadedPartBlobs(localId);
}
