import {
  archiveDeletedMoment,
  syncMediaRecoveryState,
} from '#features/continuity/afterPageLoss.ts';
import { hasPersistedAudio } from '#features/continuity/device/captureFrame.ts';
import { hasAudioInService, hasEnded } from '#features/continuity/lostRecording.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { hasRecoverableSegmentedRecordingMedia } from '#features/upload/copies/soundOfMoment.ts';
import {
  detachSegmentedRecordingFromMissingContinuity,
  retargetSegmentedRecordingFromDeletedMoment,
} from '#features/upload/sending/lostMoment.ts';
import { momentsApi } from '#models/moments/api.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { rebuildWavFromContinuity } from './rebuildWav.ts';

/** Returns the moment of the recording if the user has deleted it, otherwise undefined. */
async function findDeletedMoment(managed: ManagedRecording): Promise<number | undefined> {
  const { momentId, orphanedMomentId } = managed.kept;
  if (orphanedMomentId !== undefined || momentId === undefined) return orphanedMomentId;
  try {
    await momentsApi.getMoment(momentId);
    return undefined;
  } catch (failure) {
    if (!isNotFoundError(failure)) throw failure;
    archiveDeletedMoment(managed, momentId);
    return momentId;
  }
}

/** Assigns the pieces on this device to a new moment. Returns whether this was possible. */
async function retargetPieces(
  userId: number,
  { id, kept }: ManagedRecording,
  deletedMomentId?: number,
): Promise<boolean> {
  if (deletedMomentId === undefined) {
    if (kept.backendMissing) await detachSegmentedRecordingFromMissingContinuity(userId, id);
    return kept.backendMissing;
  }
  const { title, managedMomentOccurredAt, managedMomentTimeZone } = kept.start ?? {};
  const occurredAt = timestampToIso(managedMomentOccurredAt);
  if (!occurredAt || !title) return false;
  return retargetSegmentedRecordingFromDeletedMoment(userId, id, deletedMomentId, {
    title,
    occurredAt,
    timeZone: managedMomentTimeZone || undefined,
  });
}

/** Whether no sound was ever captured for the recording. */
const hasNeverCaptured = (
  { pendingControl, kept }: ManagedRecording,
  snapshot: RealtimeRecordingSnapshot,
): boolean =>
  !snapshot.captureReady && !pendingControl && !kept.runId && !hasAudioInService(snapshot);

/** Deletes what is left of a recording without sound, unless the service still expects sound from it. */
async function discardEmpty(managed: ManagedRecording): Promise<void> {
  if (managed.kept.backendMissing) return managed.discard();
  if (managed.stopping) return;
  try {
    const snapshot = await refreshSnapshot(managed);
    if (!hasEnded(snapshot)) {
      if (!hasNeverCaptured(managed, snapshot)) return;
      await requestControl(managed, RecordingControlAction.CANCEL);
    }
  } catch (failure) {
    if (!isNotFoundError(failure)) throw failure;
  }
  await managed.discard();
}

/**
 * Assigns the copy of the sound on this device to a new moment, if there is a copy. It is `unsaved` if this was not
 * possible yet.
 */
async function saveCopy(
  userId: number,
  managed: ManagedRecording,
  isStopped: () => boolean,
): Promise<'missing' | 'saved' | 'unsaved'> {
  const deletedMomentId = await findDeletedMoment(managed);
  if (!(await hasRecoverableSegmentedRecordingMedia(userId, managed.id))) return 'missing';
  if (isStopped()) return 'unsaved';
  return (await retargetPieces(userId, managed, deletedMomentId)) ? 'saved' : 'unsaved';
}

/** Saves the sound of a recording that has no moment in the service any more. Returns whether the work is complete. */
export async function recoverOrphanedContinuityMedia(
  userId: number,
  managed: ManagedRecording,
  isStopped: () => boolean,
): Promise<boolean> {
  const copy = await saveCopy(userId, managed, isStopped);
  if (isStopped()) return false;
  syncMediaRecoveryState(managed);
  const { incompleteMediaRecovery, pcmRecoveryDelivered } = managed.kept;
  const lacksSound = copy !== 'saved' || incompleteMediaRecovery;
  if (lacksSound && !pcmRecoveryDelivered) {
    const hasLiveSound = await hasPersistedAudio(managed);
    if (hasLiveSound && !(await rebuildWavFromContinuity(userId, managed))) return false;
    if (!hasLiveSound && copy === 'missing') await discardEmpty(managed);
  }
  return copy !== 'unsaved';
}
