/*
 * Gives other code a new object with selected fields of a copy, not the record that uploads keep
 * changing. Playback finds the copy's id by moment, loads it the same way and then checks the
 * result.
 */
import { needsNewMomentConfirmation } from './copy.ts';
import { findRecoveryIdForMoment, loadCopy } from './copiesOnDisk.ts';
import { periodGuard } from './period.ts';

/** What others may read of a copy. */
export async function loadRecordingUploadRecoverySource(recoveryId: string) {
  const record = await loadCopy(recoveryId);
  if (!record) return undefined;
  const { ownerId, file, durationSec, realtimeFinalized, partial, momentId, segmentedLocalId } =
    record;
  return {
    recoveryId,
    ownerId,
    file,
    assetId: record.asset?.id,
    durationSec,
    realtimeFinalized,
    partial,
    momentId,
    fallbackMoment: record.fallbackMoment && { ...record.fallbackMoment },
    requiresNewMomentConfirmation: needsNewMomentConfirmation(record),
    segmentedLocalId,
  };
}

/** A copy, as others may read it. */
export type CopySource = NonNullable<Awaited<ReturnType<typeof loadRecordingUploadRecoverySource>>>;

/** The audio that a moment cannot play from the service yet. */
export async function loadManagedRecordingPlayback(ownerId: number, momentId: number) {
  // Taken before the wait, so that a copy loaded for an earlier period is not handed out.
  const isCurrent = periodGuard();
  const recoveryId = findRecoveryIdForMoment(momentId);
  const source = recoveryId && (await loadRecordingUploadRecoverySource(recoveryId));
  if (!source || !isCurrent()) return undefined;
  // The id may come from the index or from a longer copy of the same recording, so the loaded copy
  // must itself name this owner and moment. An empty file, possible once there is an asset, cannot
  // be played.
  const isIts = source.ownerId === ownerId && source.momentId === momentId;
  return isIts && source.file.size > 0 ? source : undefined;
}
