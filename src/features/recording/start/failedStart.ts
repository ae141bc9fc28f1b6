import { noteResumeConnectionFailure } from '#features/continuity/afterPageLoss.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { stopAbandonedRecording } from '#features/continuity/opening/abandonedStop.ts';
import { PersonalRecordingContinuityError } from '#features/continuity/opening/failures.ts';
import { isGivenUp, RecordingPermissionError } from '#features/microphone/sources/failures.ts';
import { resetRealtimeSession } from '#features/realtime/channel/reset.ts';
import { offerSystemAudio, showResumeStage } from '#features/recorderState/changes.ts';
import { forgetTake } from '#features/recorderState/currentTake.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import {
  errorCode,
  errorStatus,
  isAbortError,
  isRetryableError,
} from '#transport/failures/errors.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import type { Take } from '../take/take.ts';

function reportContinuityFailure({ code, recoveryCause }: PersonalRecordingContinuityError): void {
  reportClientErrorThrottled('recording-continuity', code, {
    cause_status: errorStatus(recoveryCause),
    cause_code: errorCode(recoveryCause) || undefined,
  });
}

/** Whether another attempt may succeed. */
function isWorthAnotherAttempt({ request, isCancelled }: Take, failure: unknown): boolean {
  if (request.programStream || request.conferenceTarget || isCancelled) return false;
  if (failure instanceof PersonalRecordingContinuityError)
    return failure.code === 'recovery_failed' && isRetryableError(failure.recoveryCause);
  const { resumeStage } = useRecorderStore.getState();
  const isTakingUp = resumeStage !== undefined && resumeStage !== 'preparing';
  return isTakingUp && !isAbortError(failure) && isRetryableError(failure);
}

/** Counts a failed attempt to continue an earlier recording. After the second one, that recording is given up. */
function countFailedResume(managed: ManagedRecording): void {
  if (managed.resumeAbandoned) return;
  try {
    noteResumeConnectionFailure(managed);
  } catch {
    // If the recording has ended or the disk is full, the failed attempt isn't counted.
  }
}

/** Returns the message for a failed start, or undefined if the user has cancelled it. */
function messageFor({ signal }: Take, failure: unknown): string | undefined {
  if (isGivenUp(signal.reason ?? failure)) return undefined;
  return signal.aborted ? (signal.reason as Error).message : recorderErrorMessage(failure);
}

/** Closes everything that a failed start has opened. */
function cleanUp(take: Take): void {
  resetRealtimeSession();
  offerSystemAudio();
  take.closeInputs();
  take.clock.end();
  forgetTake(take);
  showResumeStage();
}

/** Ends a failed start. Returns whether to try again. If not, shows the reason of the failure. */
export async function endFailedStart(
  take: Take,
  failure: unknown,
  isLastAttempt: boolean,
): Promise<boolean> {
  if (!take.isCurrent()) return false;
  const triesAgain = !isLastAttempt && isWorthAnotherAttempt(take, failure);
  const { managed } = take;
  // A `PersonalRecordingContinuityError` was counted before it was thrown.
  if (failure instanceof PersonalRecordingContinuityError) reportContinuityFailure(failure);
  else if (triesAgain && managed) countFailedResume(managed);
  const isAbandoned = managed?.resumeAbandoned === true;
  // The message names the step that has failed, and `cleanUp` resets that step.
  const error = triesAgain ? undefined : messageFor(take, failure);
  cleanUp(take);
  if (!triesAgain) {
    take.stages.hasFailed = Boolean(error);
    const permissionIssue =
      failure instanceof RecordingPermissionError ? failure.permission : undefined;
    take.enter('ended', { error, permissionIssue });
  }
  const { ownerId } = take.request;
  if (isAbandoned && ownerId !== undefined) await stopAbandonedRecording(ownerId, managed.id);
  return triesAgain && take.isCurrent();
}
