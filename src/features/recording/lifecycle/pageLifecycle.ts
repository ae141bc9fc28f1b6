/*
 * Connects the page guards to the recorder. The callbacks look up the store and the current take
 * when they are called, so one installation also serves later recordings. When a running recording
 * loses its page, a channel checkpoint is saved first, and then the recording is interrupted or
 * stopped.
 */
import { rememberCaptureIntent } from '#features/realtime/channel/captureIntent.ts';
import { saveChannelCheckpoint } from '#features/realtime/checkpoints/saveChannelCheckpoint.ts';
import { showError, showPauseReason } from '#features/recorderState/changes.ts';
import { currentTake, recordingCount } from '#features/recorderState/currentTake.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { interruptRecording, pauseRecording, resumeRecording } from '../control/pause.ts';
import { stopRecording } from '../control/stop.ts';
import { runningTake } from '../take/take.ts';
import { createPageLifecycleGuards } from './pageGuards.ts';

const { SYSTEM_AUDIO_INTERRUPTION, CAPTURE_DEVICE_UNAVAILABLE } = RecordingPauseReason;

/**
 * Nothing sets this back to false, and the function that removes the guards is not kept, so the
 * listeners stay as long as the page does.
 */
let isInstalled = false;

const recorder = () => useRecorderStore.getState();

function showLostMicrophone(error: string): void {
  showPauseReason(CAPTURE_DEVICE_UNAVAILABLE);
  showError(error);
}

/**
 * Adds the listeners that save a recording when the user leaves its page. Called at the start of the first recording.
 */
export function installRecorderLifecycle(): void {
  if (isInstalled) return;
  isInstalled = true;
  createPageLifecycleGuards({
    getState: recorder,
    // A new session generation or recording count gives another string: generation 2 with count 5
    // reads `2:5`.
    identity: () => `${currentSessionGeneration()}:${recordingCount()}`,
    abortStart: () => currentTake()?.cancelStart(),
    stopForPageHide() {
      saveChannelCheckpoint(true);
      // `interruptRecording` stores that the user wants a pause. Restore the earlier value, so that the next page may
      // continue the recording.
      const intent = runningTake()?.managed?.kept.captureIntent;
      interruptRecording();
      rememberCaptureIntent(intent);
    },
    finishMiniProgramRecording() {
      saveChannelCheckpoint(true);
      // A recording with a conference target is only interrupted here; one without it ends.
      if (recorder().conferenceTarget) interruptRecording();
      else stopRecording();
    },
    storeLastSound() {
      const { encoder } = runningTake() ?? {};
      // `MediaRecorder.requestData` throws on an inactive recorder, hence the check of the state.
      // An encoder without this method is passed over.
      if (encoder?.state === 'recording') encoder.requestData?.();
    },
    pauseSystem: () => pauseRecording(SYSTEM_AUDIO_INTERRUPTION),
    resume: () => resumeRecording(),
    permissionDenied: () => showLostMicrophone(t('errors.micDenied')),
    captureUnavailable: () => showLostMicrophone(t('microphone.interrupted')),
    nativeCapture: () => currentTake()?.sound?.phone !== undefined,
  });
}
