/*
 * Takes a paused recording out of its pause on this device and, for a managed recording, in
 * agreement with the service. It first waits for the flush of captured sound and for the pause
 * seal, and then hands the service side a callback that restarts local capture. If this fails
 * while the resume is still wanted, the pause and its old reason come back, and a recording that
 * is active at the service is paused there again.
 */
import {
  managedRecording,
  rememberCaptureIntent,
  resumeRealtimeCapture,
} from '#features/realtime/transcription.ts';
import type { ManagedRecordingContinuity } from '#features/realtime/managed/continuity.ts';
import { isAbortError, isRetryableError } from '#transport/failures/errors.ts';
import { pauseClock, resumeClock } from '#features/recorder/clock.ts';
import { recordingGuard } from '#features/recorder/current.ts';
import { running } from '#features/recorder/running.ts';
import { showError, showPhase, showResumeEnd, showResuming } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { pauseCapture } from './pause.ts';
import {
  controlErrorMessage,
  isActiveAtService,
  orOverNewConnection,
  pauseAtService,
  readServiceState,
} from './serviceState.ts';

const recorderState = () => useRecorderStore.getState();

/** A recording of the device alone has nothing to go on with before its sound is shared again. */
async function hasSystemAudio(isRetry: boolean): Promise<boolean> {
  const { restoreSystemAudio } = recorderState();
  if (!restoreSystemAudio || running.capture.source !== 'system') return true;
  // A retry does not ask again. In both cases, a restore function that is still in the store means
  // that the sound is not back, so the resume stops.
  if (!isRetry) await restoreSystemAudio();
  return recorderState().restoreSystemAudio === undefined;
}

function mayResume(): boolean {
  const { recording, paused, resuming } = recorderState();
  const { inputs } = running.capture;
  // Without a managed recording, the inputs must be able to reopen the microphone.
  const canGoOn = inputs && (managedRecording() || inputs.resumeMicrophone);
  return recording && paused && !resuming && Boolean(canGoOn);
}

/** Takes sound in again. */
async function resumeCapture(isWanted: () => boolean): Promise<void> {
  const { inputs, recorder, segmented } = running.capture;
  const microphone = inputs?.resumeMicrophone
    ? await inputs.resumeMicrophone()
    : recorderState().microphone;
  // The recording may have ended while the microphone opened, and then neither the clock nor the
  // recorder may start.
  if (!isWanted()) return;
  rememberCaptureIntent();
  resumeClock();
  resumeRealtimeCapture();
  segmented?.resume();
  if (recorder?.state === 'paused') recorder.resume();
  showPhase('recording', { pauseReason: undefined, microphone, error: undefined });
}

/** The service must hold all the audio before the pause, and then be ready for more. */
async function agreeOnResume(
  continuity: ManagedRecordingContinuity,
  restart: () => Promise<void>,
): Promise<void> {
  const state = await readServiceState(continuity);
  // The service has not taken the pause yet, so it is completed before the resume is requested.
  if (state === 'recording') await pauseAtService(continuity);
  await continuity.resume(restart);
}

/** Back to the pause as it was, at the service too. */
async function pauseAgain(continuity?: ManagedRecordingContinuity): Promise<void> {
  // The clock runs again only if capture had restarted before the failure.
  if (running.clock.pausedAtHighRes === undefined) pauseClock();
  try {
    pauseCapture();
  } catch {
    recorderState().interruptRecording();
  }
  await running.control.captureFlush?.catch(() => false);
  if (continuity && isActiveAtService(continuity)) await pauseAtService(continuity).catch(() => {});
}

/** Goes on with a paused recording, once the service is ready for more. */
export async function resumeRecording({ isRetry = false } = {}): Promise<void> {
  if (!(await hasSystemAudio(isRetry)) || !mayResume()) return;
  const isSameRecording = recordingGuard();
  const continuity = managedRecording();
  const { inputs } = running.capture;
  const { pauseReason } = recorderState();
  // Compares with the inputs and the managed recording from the start of this call, so a
  // replacement of either ends the attempt.
  const isWanted = () => {
    const { recording, stopping } = recorderState();
    const isSame = running.capture.inputs === inputs && managedRecording() === continuity;
    return isSameRecording() && isSame && recording && !stopping && !continuity?.stopping;
  };
  let hasRestarted = false;
  const restart = async () => {
    // The agreement can run twice, over an old and a new connection, but capture must restart only
    // once.
    if (hasRestarted || !isWanted()) return;
    hasRestarted = true;
    await resumeCapture(isWanted);
  };

  if (!isRetry) running.control.intentRetries = 0;
  showResuming();
  try {
    rememberCaptureIntent('active');
    await running.control.captureFlush;
    if (continuity) {
      await running.control.pauseSeal;
      await orOverNewConnection(() => agreeOnResume(continuity, restart), isWanted);
    }
    // Restarts a recording without the service. Otherwise it has an effect only if the callback
    // has not run yet.
    await restart();
  } catch (failure) {
    if (isWanted()) {
      showPhase('paused', { pauseReason });
      // The intent is kept for another try only if capture never restarted and the failure is
      // retryable.
      if (!hasRestarted && isRetryableError(failure)) recorderState().retryPendingCaptureIntent();
      else rememberCaptureIntent();
      await pauseAgain(continuity);
      if (!isAbortError(failure) && isWanted()) showError(controlErrorMessage(failure));
    }
  }
  if (isSameRecording()) showResumeEnd();
}
