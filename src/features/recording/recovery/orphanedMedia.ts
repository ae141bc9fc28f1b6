import { hasDurableAudio } from '#features/continuity/opening/recordingCheck.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { ManagedRecordingContinuity } from '#features/continuity/managedRecording.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { hasEnded } from '#features/continuity/managedRecording.ts';
import { hasRecoverableSegmentedRecordingMedia } from '#features/upload/record/soundOfMoment.ts';
import {
  detachSegmentedRecordingFromMissingContinuity,
  retargetSegmentedRecordingFromDeletedMoment,
} from '#features/upload/sending/lostMoment.ts';
import { rebuildWavFromContinuity } from './rebuildWav.ts';
import {
  archiveDeletedMoment,
  syncMediaRecoveryState,
} from '#features/continuity/afterPageLoss.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { hasPersistedAudio } from '#features/continuity/device/captureFrame.ts';

/** The moment of the recording, when the user has deleted it. */
async function findDeletedMoment(
  recording: ManagedRecordingContinuity,
): Promise<number | undefined> {
  const { momentId, orphanedMomentId } = recording.kept;
  if (orphanedMomentId !== undefined || momentId === undefined) return orphanedMomentId;
  try {
    await momentsApi.getMoment(momentId);
    return undefined;
  } catch (failure) {
    if (!isNotFoundError(failure)) throw failure;
    archiveDeletedMoment(recording, momentId);
    return momentId;
  }
}

/** Gives the pieces on this device a new moment to go to. Tells whether they have one. */
async function retargetPieces(
  userId: number,
  { id, kept }: ManagedRecordingContinuity,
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

/** Nobody has ever spoken into it. */
const hasNeverCaptured = (
  { pendingControl, kept }: ManagedRecordingContinuity,
  snapshot: RealtimeRecordingSnapshot,
): boolean =>
  !snapshot.captureReady && !pendingControl && !kept.runId && !hasDurableAudio(snapshot);

/** Throws away what is left of a recording without any audio, unless the service still counts on it. */
async function discardEmpty(recording: ManagedRecordingContinuity): Promise<void> {
  try {
    const snapshot = await refreshSnapshot(recording);
    if (!hasEnded(snapshot)) {
      if (!hasNeverCaptured(recording, snapshot)) return;
      await requestControl(recording, RecordingControlAction.CANCEL);
    }
  } catch (failure) {
    if (!isNotFoundError(failure)) throw failure;
  }
  await recording.discard();
}

/**
 * Saves the audio of a recording that has lost its moment, or that the service no longer knows. Tells whether there is
 * nothing left to do.
 */
export async function recoverOrphanedContinuityMedia(
  userId: number,
  recording: ManagedRecordingContinuity,
  isStopped: () => boolean,
): Promise<boolean> {
  const deletedMomentId = await findDeletedMoment(recording);
  if (isStopped()) return false;
  const hasPieces = await hasRecoverableSegmentedRecordingMedia(userId, recording.id);
  syncMediaRecoveryState(recording);
  if (!hasPieces && recording.kept.pcmRecoveryDelivered) return true;

  const isRetargeted = hasPieces && (await retargetPieces(userId, recording, deletedMomentId));
  if (isStopped()) return false;
  syncMediaRecoveryState(recording);
  const hasSound = await hasPersistedAudio(recording);
  const isCovered = isRetargeted && !recording.kept.incompleteMediaRecovery;
  if (hasSound && !isCovered && !recording.kept.pcmRecoveryDelivered) {
    if (!(await rebuildWavFromContinuity(userId, recording))) return false;
  }
  if (hasPieces) return isRetargeted;
  if (!hasSound) {
    if (recording.kept.backendMissing) await recording.discard();
    else if (!recording.stopping) await discardEmpty(recording);
  }
  return true;
}
