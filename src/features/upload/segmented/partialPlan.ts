import type { FallbackMoment } from '../recovery/records.ts';
import type { loadRecordingUploadRecoverySource } from '../recovery/source.ts';
import type { SegmentedRecordingManifest } from './records.ts';

/** A copy of the recovery store, as others may read it. */
export type RecoverySource = NonNullable<
  Awaited<ReturnType<typeof loadRecordingUploadRecoverySource>>
>;

const isSameMoment = (one?: FallbackMoment, other?: FallbackMoment): boolean =>
  one?.idempotencyKey === other?.idempotencyKey &&
  one?.title === other?.title &&
  one?.occurredAt === other?.occurredAt &&
  one?.timeZone === other?.timeZone;

/**
 * Whether the upload is one of this copy. A part of a recording becomes a moment of its own, so nothing that was meant
 * for another moment may go on with it.
 */
export function matchesPartialRecoveryPlan(
  source: RecoverySource,
  manifest: SegmentedRecordingManifest,
): boolean {
  if (!source.partial) return true;
  const { multipartSource, target } = manifest;
  return (
    multipartSource?.partialRecovery === true &&
    multipartSource.recoveryId === source.recoveryId &&
    manifest.multipartSizeBytes === source.file.size &&
    !manifest.recordingId &&
    !manifest.orphanedRecordingId &&
    !manifest.coversArchivedPcm &&
    target !== undefined &&
    target.momentId === undefined &&
    target.realtimeFinalized === false &&
    isSameMoment(target.fallback, source.fallbackMoment)
  );
}
