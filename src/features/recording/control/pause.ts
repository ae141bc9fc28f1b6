import { RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import type { ManagedRecordingContinuity } from '#features/continuity/managedRecording.ts';
import {
  finishRealtimeCapture,
  goOnWithoutTranscription,
  managedRecording,
  rememberCaptureIntent,
  resumeRealtimeCapture,
  retryRealtimeTranscription,
} from '#features/realtime/transcription.ts';
import { showError, showPausing, showResumeEnd, showResuming } from '#features/recorder/changes.ts';
import type { RecorderPauseReason } from '#features/recorder/pauseReasons.ts';
import { isPassingFailure, recorderErrorMessage } from '#features/recorder/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import {
  type RecordingControl,
  RecordingControlAction,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { abortableDelay } from '#base/abortable.ts';
import { backoffDelay } from '#base/backoffDelay.ts';
import { isAbortError, isRetryableError } from '#transport/failures/errors.ts';
import { runningTake, type Take } from '../take/take.ts';
import {
  agreeOnPause,
  agreeOnResume,
  assertWanted,
  controlErrorMessage,
  isStillPaused,
  type IsWanted,
  soundStored,
  takeBackResume,
} from './agreement.ts';
import { endRecording, forgetRetry } from './stop.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';

const recorderState = () => useRecorderStore.getState();

/** Stops taking sound in. What was heard before the pause still reaches the file and the transcript. */
function pauseCapture(take: Take): void {
  const { recorder, copies, sound } = take;
  take.control.captureFlush = take.afterLateSound(() => {
    const flush = finishRealtimeCapture();
    if (recorder?.state === 'recording') {
      recorder.pause();
      // A pause may last until the page is gone.
      recorder.requestData?.();
    }
    copies?.pause(flush);
    sound?.inputs.pauseMicrophone();
    return flush;
  });
}

/** In the background. Whoever resumes waits for it. */
function agree(
  take: Take,
  continuity: ManagedRecordingContinuity,
  request = requestControl(continuity, RecordingControlAction.PAUSE),
): void {
  showPausing(true);
  take.control.pauseSeal = agreeOnPause(take, continuity, request).then((agreement) => {
    if (agreement === 'again') retryPendingCaptureIntent();
    if (take.isCurrent()) showPausing(false);
  });
}

/** What its user has just asked for is new: older failures do not count. */
function beginIntent({ control }: Take): void {
  control.intentRetries = 0;
  control.intentAt = Date.now();
}

/** In milliseconds. */
const intentPatience = 10 * 60_000;

/** Whoever wanted to go on long ago may have left the meeting. */
const isOutdated = ({ control }: Take): boolean => Date.now() - control.intentAt > intentPatience;

/** Pauses the recording: here at once, and at the service as soon as that has all the audio before. */
export function pauseRecording(reason?: RecorderPauseReason, known?: RecordingControl): void {
  const take = runningTake();
  const continuity = managedRecording();
  const canGoOn = continuity || take?.sound?.inputs.resumeMicrophone;
  if (!take?.isRunning || take.phase === 'paused' || !canGoOn) return;

  take.enter('paused', { pauseReason: reason, error: undefined });
  take.clock.pause();
  try {
    pauseCapture(take);
  } catch (failure) {
    showError(recorderErrorMessage(failure));
    if (!continuity) interruptRecording();
  }
  if (!continuity) return;
  rememberCaptureIntent('paused');
  beginIntent(take);
  agree(take, continuity, known && Promise.resolve(known));
}

const { UNSPECIFIED } = RecordingPauseReason;

/** Something that it needs is gone. A recording that the service manages pauses, and can go on later; another one ends. */
export function interruptRecording(reason: RecorderPauseReason = UNSPECIFIED): void {
  const take = runningTake();
  if (managedRecording()) pauseRecording(reason);
  else if (take?.isRunning) endRecording(take);
}

/** A recording of the device alone has nothing to go on with before its sound is shared again. */
async function hasSystemAudio({ request }: Take, isRetry: boolean): Promise<boolean> {
  const { restoreSystemAudio } = recorderState();
  if (!restoreSystemAudio || request.source !== 'system') return true;
  if (!isRetry) await restoreSystemAudio();
  return recorderState().restoreSystemAudio === undefined;
}

function mayResume({ phase, sound }: Take): boolean {
  const canGoOn = sound && (managedRecording() || sound.inputs.resumeMicrophone);
  return phase === 'paused' && !recorderState().resuming && Boolean(canGoOn);
}

/** Takes sound in again. */
async function resumeCapture(take: Take, isWanted: IsWanted): Promise<void> {
  const { sound, recorder, copies, clock } = take;
  assertWanted(isWanted);
  rememberCaptureIntent();
  const microphone = sound?.inputs.resumeMicrophone
    ? await sound.inputs.resumeMicrophone()
    : recorderState().microphone;
  assertWanted(isWanted);
  clock.resume();
  resumeRealtimeCapture();
  copies?.resume();
  if (recorder?.state === 'paused') recorder.resume();
  take.enter('recording', { pausing: false, pauseReason: undefined, microphone, error: undefined });
}

/** Back to the pause as it was, at the service too. */
async function pauseAgain(
  take: Take,
  failure: unknown,
  continuity?: ManagedRecordingContinuity,
): Promise<void> {
  if (isRetryableError(failure)) retryPendingCaptureIntent();
  else rememberCaptureIntent();
  if (!take.clock.isPaused) take.clock.pause();
  try {
    pauseCapture(take);
  } catch {
    interruptRecording();
  }
  await take.control.captureFlush?.catch(() => false);
  if (continuity) await takeBackResume(take, continuity);
  if (!isAbortError(failure) && isStillPaused(take, continuity))
    showError(controlErrorMessage(failure));
}

/** In milliseconds. Whoever goes on is already speaking. */
const servicePatience = 1000;

/**
 * Goes on with a paused recording, once the service is ready for more. One that needs only what is said live does not
 * wait for a service that is out of reach, or slow: that hears of it when live transcription comes back.
 */
export async function resumeRecording({ isRetry = false } = {}): Promise<void> {
  const take = runningTake();
  if (!take || !(await hasSystemAudio(take, isRetry)) || !mayResume(take)) return;
  const { control } = take;
  const continuity = managedRecording();
  let restarting: Promise<void> | undefined;
  /** It runs like any other recording, or stays paused: whatever the service still answers changes nothing. */
  let isSettled = false;
  const isWanted = () => !isSettled && !isOutdated(take) && isStillPaused(take, continuity);
  const restart = async () => {
    if (isSettled) return;
    await (restarting ??= resumeCapture(take, isWanted));
    isSettled = true;
    if (take.isCurrent()) showResumeEnd();
  };
  const onAnswer = async () => {
    // Who was recorded alone meanwhile is transcribed again.
    if (isSettled && take.phase === 'recording') retryRealtimeTranscription();
    await restart();
  };
  const getReady = async () => {
    await control.pauseSeal;
    if (continuity) await agreeOnResume(continuity, onAnswer, isWanted);
  };
  const losePatience = async () => {
    await abortableDelay(servicePatience);
    if (!restarting) throw new RecordingControlWaitTimeout('resume');
  };
  const restartAlone = async (failure: unknown) => {
    if (!continuity?.liveOnly || !isPassingFailure(failure) || !isWanted()) throw failure;
    await goOnWithoutTranscription();
    await restart();
    if (take.phase === 'recording') rememberCaptureIntent('active');
  };

  if (!isRetry) {
    beginIntent(take);
    showError();
  }
  showResuming();
  try {
    rememberCaptureIntent('active');
    await soundStored(take);
    const steps = continuity?.liveOnly ? [getReady(), losePatience()] : [getReady()];
    await Promise.race(steps).catch(restartAlone);
    await restart();
  } catch (failure) {
    if (isSettled) return;
    isSettled = true;
    if (isStillPaused(take, continuity)) await pauseAgain(take, failure, continuity);
    if (take.isCurrent()) showResumeEnd();
  }
}

const firstRetryMs = 2000;
const longestRetryMs = 30_000;

/** Tells the service again that the user has paused, or gone on, while it could not hear it. */
export function retryPendingCaptureIntent({ immediate = false } = {}): void {
  const take = runningTake();
  const continuity = managedRecording();
  if (!take?.isRunning) return;
  const { control } = take;
  if (immediate) forgetRetry(take);
  const intent = continuity?.kept.captureIntent;
  // Live transcription tells the service when it comes back.
  if (intent === 'active' && take.phase === 'recording') return;
  if (intent === 'active' && isOutdated(take)) return rememberCaptureIntent();
  const isPossible = intent && !continuity.stopping && navigator.onLine;
  if (!isPossible || control.intentRetry) return;

  const retry = async (): Promise<void> => {
    control.intentRetry = undefined;
    const isWanted = take.isRunning && managedRecording() === continuity;
    if (!isWanted || continuity.stopping || !navigator.onLine) return;
    const { pausing, resuming } = recorderState();
    if (pausing || resuming) return retryPendingCaptureIntent();
    control.intentRetries += 1;
    // The wish may have been settled since: then nobody wants the recording to go on.
    const wish = continuity.kept.captureIntent;
    if (wish === 'paused') agree(take, continuity);
    else if (wish === 'active' && take.phase === 'paused') await resumeRecording({ isRetry: true });
  };
  control.intentRetry = setTimeout(
    retry,
    immediate ? 0 : backoffDelay(control.intentRetries, firstRetryMs, longestRetryMs),
  );
}
