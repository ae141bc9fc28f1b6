import { reportRealtimeAudio } from '#features/realtime/audio/report.ts';
import { interruptCaptureInput } from '#features/realtime/managed/ios/iosAudioSession.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { t } from '#texts/texts.ts';
import { isGivenUp } from '#features/microphone/sources/failures.ts';
import type { CaptureOptions } from '#features/microphone/sources/systemAudioCapture.ts';
import { offerSystemAudio, showError } from '#features/recorder/changes.ts';
import { recorderErrorMessage } from '#features/recorder/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { abortStart, type Take } from '../take/take.ts';

const { SYSTEM_AUDIO_INTERRUPTION, CAPTURE_DEVICE_UNAVAILABLE } = RecordingPauseReason;

const recorder = () => useRecorderStore.getState();

function stopWithoutSystemAudio(message: string): void {
  recorder().stopRecording({ reason: 'interrupted', pauseReason: SYSTEM_AUDIO_INTERRUPTION });
  showError(message);
}

function loseMicrophone(): void {
  const message = t('microphone.interrupted');
  if (recorder().starting) abortStart(message);
  else recorder().pauseRecording(CAPTURE_DEVICE_UNAVAILABLE);
  showError(message);
}

/** The sound of the device was there, and is gone for good. */
export const onSystemAudioFailure =
  (take: Take) =>
  (message: string): void => {
    if (!take.isCurrent()) return;
    if (!recorder().starting) return stopWithoutSystemAudio(message);
    abortStart(message);
    showError(message);
  };

/** The user ended the sharing of the screen, or the phone that of its sound: `restore` asks for it again. */
function onSystemInterrupted(take: Take, restore: () => Promise<void>): void {
  const message = t('errors.systemAudioInterrupted');
  const isAllThereIs = take.source === 'system';
  if (isAllThereIs && recorder().starting) {
    abortStart(message);
    showError(message);
    return;
  }
  async function restoreSystemAudio(): Promise<void> {
    const isOpen = () => take.isCurrent() && recorder().restoreSystemAudio === restoreSystemAudio;
    if (!isOpen()) return;
    try {
      await restore();
    } catch (failure) {
      if (!isOpen()) return;
      onSystemInterrupted(take, restore);
      if (!isGivenUp(failure)) showError(recorderErrorMessage(failure));
      return;
    }
    if (!isOpen()) return;
    offerSystemAudio();
    const { paused, pauseReason } = recorder();
    if (isAllThereIs && paused && pauseReason === SYSTEM_AUDIO_INTERRUPTION)
      await recorder().resumeRecording();
  }
  offerSystemAudio(restoreSystemAudio);
  if (!isAllThereIs) return;
  recorder().stopRecording({ reason: 'interrupted', pauseReason: SYSTEM_AUDIO_INTERRUPTION });
  // Only a recording that the service manages has paused, and says so itself.
  if (!recorder().recording) showError(message);
}

/** What the recorder does when one of its inputs is lost. */
export const interruptionHandlers = (take: Take): CaptureOptions => ({
  onMicrophoneInterrupted() {
    if (take.isCurrent() && !recorder().paused && !interruptCaptureInput()) loseMicrophone();
  },
  onSystemInterrupted(restore) {
    if (take.isCurrent()) onSystemInterrupted(take, restore);
  },
});

/** What interrupts a phone that records by itself. */
export const onNativeMicrophoneInterrupted =
  (take: Take) =>
  (reason: string): void => {
    if (!take.isCurrent()) return;
    reportRealtimeAudio('native_microphone_interrupted', { native_reason: reason });
    if (!recorder().paused) loseMicrophone();
  };
