import type { FallbackMoment } from '../recovery/records.ts';
import { registerRecordingUploadRecovery } from '../recovery/register.ts';
import { areWholeParts, fileOf, joinPrimaryCopy } from './assemble.ts';
import { partialTitle } from './partialTitle.ts';
import type { SegmentedRecordingManifest } from './records.ts';
import { dropUploadedPartBlobs, segmentedRecordings } from './segmentedDatabase.ts';

const inSeconds = (milliseconds: number): number => Math.max(1, Math.ceil(milliseconds / 1000));

/** The moment that a part of a recording becomes, if the user agrees. */
async function partialRecordingFallbackMoment({
  localId,
  filename,
  startedAt,
  target,
}: SegmentedRecordingManifest): Promise<FallbackMoment> {
  const { title = filename, occurredAt = startedAt, timeZone } = target?.fallback ?? {};
  return {
    title: await partialTitle(title),
    occurredAt,
    timeZone,
    idempotencyKey: `partial-recording:${localId}`,
  };
}

/**
 * Keeps what a page that was closed in the middle had recorded, as far as no second is missing in between. Gives the
 * manifest as it is then.
 */
export async function preservePartialSegmentedRecording(
  manifest: SegmentedRecordingManifest,
): Promise<SegmentedRecordingManifest> {
  const { localId, ownerId, startedAt } = manifest;
  const parts = await segmentedRecordings.getMultipartParts(localId);
  const chunks = await segmentedRecordings.getPrimaryChunks(localId);
  const pieces = joinPrimaryCopy(parts, chunks);
  if (!manifest.target || !pieces?.length) return manifest;
  const lastPart = parts.at(-1);
  const endTime =
    chunks.at(-1)?.capturedAt ?? lastPart?.lastPrimaryCapturedAt ?? lastPart?.updatedAt ?? 0;
  const durationMs = Math.max(1, endTime - Date.parse(startedAt));
  const { recoveryId, durable } = await registerRecordingUploadRecovery({
    ownerId,
    file: fileOf(pieces, manifest),
    durationSec: inSeconds(durationMs),
    fallbackMoment: await partialRecordingFallbackMoment(manifest),
    partial: true,
    manualUploadState: 'ACTION_REQUIRED',
    segmentedLocalId: localId,
  });
  const kept = await segmentedRecordings.updateManifest(localId, () => ({
    localBackupRecoveryId: recoveryId,
    localBackupDurable: durable,
    durationMs,
    directFallbackPending: true,
    phase: 'FAILED',
  }));
  return kept ?? manifest;
}

async function assembleMultipartRecordingFile(manifest: SegmentedRecordingManifest): Promise<File> {
  const { localId, uploadMode, multipartSealed, multipartPartCount } = manifest;
  if (uploadMode !== 'MULTIPART' || !multipartSealed)
    throw new Error('Continuous recording data is unavailable');
  const parts = await segmentedRecordings.getMultipartParts(localId);
  if (parts.length !== multipartPartCount || !areWholeParts(parts))
    throw new Error('Continuous recording data is incomplete');
  return fileOf(
    parts.map(({ blob }) => blob!),
    manifest,
  );
}

/** Keeps a copy of a recording that is complete here, so that the user sees it and can save it. */
export async function registerContinuousLocalBackup(
  manifest: SegmentedRecordingManifest,
): Promise<SegmentedRecordingManifest> {
  const { localId, ownerId, target, durationMs } = manifest;
  if (manifest.localBackupDurable || !target) return manifest;
  const { recoveryId, durable } = await registerRecordingUploadRecovery({
    ownerId,
    momentId: target.momentId,
    fallbackMoment: target.fallback,
    realtimeFinalized: target.realtimeFinalized,
    file: await assembleMultipartRecordingFile(manifest),
    durationSec: inSeconds(durationMs),
    manualUploadState: 'ACTION_REQUIRED',
    segmentedLocalId: localId,
  });
  const kept = await segmentedRecordings.updateManifest(localId, () => ({
    localBackupRecoveryId: recoveryId,
    localBackupDurable: durable,
  }));
  if (durable) await dropUploadedPartBlobs(localId);
  return kept ?? manifest;
}

/** The user has a whole copy of a recording that was never sealed. It is offered as what it is: a part. */
export async function offerBackupAsPartial(
  manifest: SegmentedRecordingManifest,
  { file, durationSec }: { file: File; durationSec: number },
): Promise<void> {
  await registerRecordingUploadRecovery({
    ownerId: manifest.ownerId,
    file,
    durationSec,
    partial: true,
    fallbackMoment: await partialRecordingFallbackMoment(manifest),
    manualUploadState: 'ACTION_REQUIRED',
    segmentedLocalId: manifest.localId,
  });
}
