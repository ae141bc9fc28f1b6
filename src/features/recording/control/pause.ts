import { isStillWanted } from '#base/isStillWanted.ts';
import { hasEnded } from '#features/continuity/lostRecording.ts';
import { PersonalRecordingContinuityError } from '#features/continuity/opening/failures.ts';
import type { MicrophoneDevice } from '#features/microphone/devices/devices.ts';
import { finishRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import { goOnWithoutTranscription } from '#features/realtime/channel/transcriptionLoss.ts';
import {
  goOnBeforeService,
  resumeRealtimeCapture,
  retryRealtimeTranscription,
} from '#features/realtime/transcription.ts';
import { showError } from '#features/recorderState/changes.ts';
import type { RecorderPauseReason } from '#features/recorderState/pauseReasons.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { type ResumeAttempt, runningTake, type Take } from '../take/take.ts';
import { isStillPaused, untilSoundStored } from './captureReport.ts';
import { controlErrorMessage } from './controlMessages.ts';
import { endRecording } from './stop.ts';

const { PAUSING, PAUSED } = RecordingState;

/** Stops capturing sound. Sound from before the pause still reaches the file and the transcript. */
function pauseCapture(take: Take): void {
  const { encoder, copies, sound } = take;
  take.control.captureFlush = take.afterLateSound(() => {
    const flush = finishRealtimeCapture();
    if (encoder?.state === 'recording') {
      encoder.pause();
      // The page may be closed during the pause, so store the last sound now.
      encoder.requestData?.();
    }
    copies?.pieces?.pause(flush);
    sound?.inputs.pauseMicrophone();
    return flush;
  });
}

/**
 * Pauses the recording on this device at once, and at the service after it has received all earlier sound. `since` is
 * the time at which the user left the recording, in milliseconds since the epoch.
 */
export function pauseRecording(reason?: RecorderPauseReason, since = Date.now()): void {
  const take = runningTake();
  const canGoOn = take?.managed || take?.sound?.inputs.resumeMicrophone;
  if (!take?.isRunning || !canGoOn) return;
  const wasRecording = take.phase === 'recording';
  // A paused recording needs no second pause, unless it is about to continue.
  if (!wasRecording && !take.control.resumeAttempt) return;

  take.control.resumeAttempt = undefined;
  take.enter('paused', { pauseReason: reason, resuming: false, error: undefined });
  if (wasRecording) {
    take.control.pausedAt = since;
    take.clock.pause();
    try {
      pauseCapture(take);
    } catch (failure) {
      showError(recorderErrorMessage(failure));
      if (!take.managed) interruptRecording();
    }
  }
  take.report?.setIntent('paused');
}

const { UNSPECIFIED } = RecordingPauseReason;

/**
 * Handles the loss of something that the recording needs, such as an input. A managed recording pauses, and can
 * continue later. All other recordings end.
 */
export function interruptRecording(reason: RecorderPauseReason = UNSPECIFIED): void {
  const take = runningTake();
  if (take?.managed) pauseRecording(reason);
  else if (take?.isRunning) endRecording(take);
}

/**
 * Whether the recording can continue with its system audio. If that was lost and is the only source, the user is asked
 * to share it again.
 */
async function hasSystemAudio({ request }: Take): Promise<boolean> {
  const { restoreSystemAudio } = useRecorderStore.getState();
  if (!restoreSystemAudio || request.source !== 'system') return true;
  await restoreSystemAudio();
  return useRecorderStore.getState().restoreSystemAudio === undefined;
}

function mayResume({ phase, sound, control, managed }: Take): boolean {
  const canGoOn = sound && (managed || sound.inputs.resumeMicrophone);
  return phase === 'paused' && !control.resumeAttempt && Boolean(canGoOn);
}

/** Continues to record after a pause. */
function continueCapture(take: Take, microphone?: MicrophoneDevice): void {
  const { encoder, copies, clock } = take;
  if (encoder?.state === 'paused') encoder.resume();
  clock.resume();
  if (take.report?.isUnconfirmed) goOnBeforeService();
  else resumeRealtimeCapture();
  copies?.pieces?.resume();
  take.control.resumeAttempt = undefined;
  const shown = { pauseReason: undefined, microphone, error: undefined };
  take.enter('recording', { pausing: false, resuming: false, ...shown });
}

/** Closes the inputs again if the recording could not continue, or the user has paused it again. */
function stayPaused(take: Take, resumeAttempt: ResumeAttempt, failure: unknown): void {
  const { sound, control } = take;
  sound?.inputs.pauseMicrophone();
  sound?.phone?.pause().catch(() => {});
  // If the user has paused the recording again, that pause has already been reported to the service.
  if (control.resumeAttempt !== resumeAttempt) return;
  control.resumeAttempt = undefined;
  if (!isStillPaused(take)) return;
  writeRecorder({ resuming: false });
  take.report?.setIntent('paused');
  if (!isAbortError(failure)) showError(controlErrorMessage(failure));
}

async function tryToResume(take: Take, resumeAttempt: ResumeAttempt): Promise<void> {
  const { managed } = take;
  const assertWanted = () => {
    const isWanted = take.control.resumeAttempt === resumeAttempt && isStillPaused(take);
    if (!isWanted || !isStillWanted('continue', resumeAttempt.since))
      throw new DOMException('The user no longer wants to continue the recording', 'AbortError');
    if (managed?.signal.aborted) throw new PersonalRecordingContinuityError('owned_elsewhere');
    if (hasEnded(managed?.snapshot))
      throw new PersonalRecordingContinuityError('recording_finished');
  };
  try {
    assertWanted();
    await untilSoundStored(take);
    assertWanted();
    await take.report?.untilResumed();
    assertWanted();
    if (take.report?.hasFailed) await goOnWithoutTranscription();
    assertWanted();
    const { resumeMicrophone } = take.sound!.inputs;
    const microphone = resumeMicrophone
      ? await resumeMicrophone()
      : useRecorderStore.getState().microphone;
    assertWanted();
    continueCapture(take, microphone);
  } catch (failure) {
    return stayPaused(take, resumeAttempt, failure);
  }
  if (!managed || take.report?.isUnconfirmed) return;
  // The service received no sound while the microphone opened, and may have paused the recording for this reason.
  const { state } = managed.snapshot ?? {};
  if (state === PAUSING || state === PAUSED) await goOnWithoutTranscription();
  // Live transcription was off while the service didn't respond, so start it again.
  retryRealtimeTranscription();
}

/** Continues a paused recording when the service is ready, or after a timeout. */
export async function resumeRecording(): Promise<void> {
  const take = runningTake();
  if (!take || !(await hasSystemAudio(take)) || !mayResume(take)) return;
  const { control } = take;
  const resumeAttempt = { since: Date.now() };
  control.resumeAttempt = resumeAttempt;
  showError();
  writeRecorder({ resuming: true });
  // An earlier attempt that was cancelled by a pause may still be closing the microphone, so wait for it.
  await control.resumeAttempts.inTurn(() => tryToResume(take, resumeAttempt));
}
