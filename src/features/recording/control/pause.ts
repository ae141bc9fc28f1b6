import {
  finishRealtimeCapture,
  managedRecording,
  rememberCaptureIntent,
} from '#features/realtime/transcription.ts';
import {
  type RecordingControl,
  RecordingControlAction,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RecorderPauseReason } from '#features/recorder/pauseReasons.ts';
import { pauseClock } from '#features/recorder/clock.ts';
import { recorderErrorMessage } from '#features/recorder/recorderErrorMessage.ts';
import { running } from '#features/recorder/running.ts';
import { showError, showPhase } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { afterLateSound } from './lateSound.ts';
import { sealManagedPause } from './sealPause.ts';

/** Stops taking sound in. What was heard before the pause still reaches the file and the transcript. */
export function pauseCapture(): void {
  const { recorder, segmented, inputs } = running.capture;
  running.control.captureFlush = afterLateSound(() => {
    const flush = finishRealtimeCapture();
    if (recorder?.state === 'recording') {
      recorder.pause();
      // A pause may last until the page is gone.
      recorder.requestData?.();
    }
    segmented?.pause(flush);
    inputs?.pauseMicrophone();
    return flush;
  });
}

/** Pauses the recording: here at once, and at the service as soon as that has all the audio before. */
export function pauseRecording(reason?: RecorderPauseReason, known?: RecordingControl): void {
  const { recording, paused, stopping, interruptRecording } = useRecorderStore.getState();
  const continuity = managedRecording();
  const canGoOn =
    continuity !== undefined || running.capture.inputs?.resumeMicrophone !== undefined;
  if (!recording || paused || stopping || !canGoOn) return;

  showPhase('paused', { pauseReason: reason, error: undefined });
  pauseClock();
  try {
    pauseCapture();
  } catch (failure) {
    showError(recorderErrorMessage(failure));
    if (!continuity) interruptRecording();
  }
  if (!continuity) return;
  rememberCaptureIntent('paused');
  running.control.intentRetries = 0;
  sealManagedPause(
    continuity,
    known ? Promise.resolve(known) : continuity.request(RecordingControlAction.PAUSE),
  );
}
