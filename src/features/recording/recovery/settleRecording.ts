import { attachConferenceContinuityMoment } from '#features/realtime/continue/associations.ts';
import type { ManagedRecordingContinuity } from '#features/realtime/managed/continuity.ts';
import { hasEnded } from '#features/realtime/managed/deviceRecording.ts';
import { activateSegmentedRecordingRecoveries } from '#features/upload/segmented/scan.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import {
  isHttpError,
  isInternalError,
  isNotFoundError,
  isRetryableError,
} from '#transport/failures/errors.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** What the work on one recording needs of the loop that does it. */
export interface RecoveryWork {
  userId: number;
  isStopped: () => boolean;
  /** Sends the copies that this device holds of the recording, once. */
  sendCopies: (recordingId: string) => void;
}

/** Lets go of a recording that the service has ended. Tells whether the service is still busy with it. */
async function isUnfinished(
  recording: ManagedRecordingContinuity,
  { userId, isStopped }: RecoveryWork,
): Promise<boolean> {
  const snapshot = await recording.refresh();
  if (isStopped()) return false;
  if (!hasEnded(snapshot)) return true;
  const isFiled =
    snapshot.state !== RecordingState.STOPPED ||
    (await attachConferenceContinuityMoment(userId, recording.id, recording.momentId));
  if (!isFiled || isStopped()) return false;
  await recording.forget();
  // What the lost page has kept may be needed now, or no longer.
  void activateSegmentedRecordingRecoveries(userId);
  return false;
}

/** Another try cannot help with such a failure. */
const isFinal = (failure: unknown): boolean =>
  !isRetryableError(failure) && !isInternalError(failure);

/** Ends a recording that lost its page, and waits until the service has all of it. */
export async function settleRecording(
  recording: ManagedRecordingContinuity,
  work: RecoveryWork,
): Promise<void> {
  try {
    if (recording.shouldEndAfterPageLoss) {
      recording.markAudioIncomplete();
      await recording.request(RecordingControlAction.STOP);
    }
    if (recording.stopping) work.sendCopies(recording.id);
    // Without them the recording ends all the same, and the copies on this device fill in.
    await recording.sendLostTail().catch(() => {});
    await recording.recoverStop();
    const { id, generation, stopRecoveryHandOff: handOff } = recording;
    if (handOff) {
      reportClientErrorThrottled('recording-continuity', 'stop_recovery_handed_off', {
        recording_id: id,
        reason: handOff.reason,
        generation: String(generation),
      });
      return;
    }
    await isUnfinished(recording, work);
  } catch (failure) {
    if (work.isStopped()) return;
    if (recording.resumeAbandoned && isNotFoundError(failure)) recording.archiveForRecovery(true);
    else if (isFinal(failure)) recording.blockAutomaticRecovery();
    else if (!isHttpError(failure)) reportUnexpectedError(failure);
  }
}

/** Looks whether the service has ended by itself what this device could not. */
export async function observeHandedOffStop(
  recording: ManagedRecordingContinuity,
  work: RecoveryWork,
): Promise<void> {
  try {
    if (await isUnfinished(recording, work)) work.sendCopies(recording.id);
  } catch (failure) {
    if (!work.isStopped() && isFinal(failure)) recording.blockAutomaticRecovery();
  }
}
