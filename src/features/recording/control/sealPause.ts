/*
 * Brings the service to the pause that the device has requested, while the caller goes on. The
 * pause request and the flush of captured sound must both finish before the remaining audio is
 * sent, and only then is the state at the service settled. The promise of the whole sequence stays
 * in the shared control state, where a later resume waits for it, and failures on the way end in a
 * message instead of a rejection.
 */
import {
  managedRecording,
  rememberCaptureIntent,
  sendBeforePause,
} from '#features/realtime/transcription.ts';
import type { ManagedRecordingContinuity } from '#features/realtime/managed/continuity.ts';
import {
  type RecordingControl,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { t } from '#texts/texts.ts';
import { recordingGuard } from '#features/recorder/current.ts';
import { running } from '#features/recorder/running.ts';
import { showError, showPauseReason, showPausing } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import {
  controlErrorMessage,
  orOverNewConnection,
  pauseAtService,
  readServiceState,
} from './serviceState.ts';

async function settle(
  continuity: ManagedRecordingContinuity,
  request: RecordingControl,
): Promise<void> {
  // A resume that is still under way is completed first, and the state is read again because it
  // may have changed.
  let state = await readServiceState(continuity);
  if (state === 'resuming') {
    await continuity.resume();
    state = await readServiceState(continuity);
  }
  // Passes on the request already made, so that no second one is sent.
  if (state !== 'paused') await pauseAtService(continuity, request);
}

/** The service may have had a reason of its own to pause. */
function showServiceReason({ snapshot }: ManagedRecordingContinuity): void {
  const reason = snapshot?.pauseReason;
  // A missing reason counts as a pause by the user.
  const isOwn = !reason || reason === RecordingPauseReason.USER;
  const isSilence = reason === RecordingPauseReason.SILENCE;
  if (!isOwn) showPauseReason(reason);
  showError(isSilence ? t('microphone.silencePaused') : undefined);
}

/** Agrees on a pause with the service, in the background. Whoever resumes waits for it. */
export function sealManagedPause(
  continuity: ManagedRecordingContinuity,
  request: Promise<RecordingControl>,
): void {
  const isSameRecording = recordingGuard();
  const isWanted = () =>
    isSameRecording() && managedRecording() === continuity && !continuity.stopping;

  async function seal(): Promise<void> {
    const [control] = await Promise.all([request, running.control.captureFlush]);
    // The recording may have stopped or been replaced during each wait, so this is checked again
    // after it.
    if (!isWanted()) return;
    await sendBeforePause(continuity);
    await orOverNewConnection(() => settle(continuity, control), isWanted);
    if (!isWanted()) return;
    // An intent to go on, noted in the meantime, must survive.
    if (continuity.pendingCaptureIntent === 'paused') rememberCaptureIntent();
    showServiceReason(continuity);
  }

  function fail(failure: unknown): void {
    if (!isWanted()) return;
    // Who has read that this device stores nothing must not read that all is safe.
    if (useRecorderStore.getState().pauseReason !== 'storage')
      showError(controlErrorMessage(failure));
    // A retryable failure keeps the intent for the next try, and any other drops it.
    if (isRetryableError(failure)) useRecorderStore.getState().retryPendingCaptureIntent();
    else if (continuity.pendingCaptureIntent === 'paused') rememberCaptureIntent();
  }

  showPausing(true);
  running.control.pauseSeal = seal()
    .catch(fail)
    .finally(() => {
      // Also runs when the recording is stopping, but leaves the state of a later recording alone.
      if (isSameRecording()) showPausing(false);
    });
}
