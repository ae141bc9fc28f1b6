import { singleFlight } from '#base/singleFlight.ts';
import { isGivenUp } from '#features/microphone/sources/failures.ts';
import type { CaptureOptions } from '#features/microphone/sources/systemAudioCapture.ts';
import { reportRealtimeAudio } from '#features/realtime/audio/report.ts';
import { wakeRealtimeAudio } from '#features/realtime/transcription.ts';
import { offerSystemAudio, showError } from '#features/recorderState/changes.ts';
import type { TakeSound } from '#features/recorderState/currentTake.ts';
import { watchFallbackLevels } from '#features/recorderState/fallbackLevels.ts';
import { pauseIfPhoneTookMicrophone } from '#features/recorderState/phoneAudioSession.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { interruptRecording, pauseRecording, resumeRecording } from '../control/pause.ts';
import { runningTake, type Take } from '../take/take.ts';

const { SYSTEM_AUDIO_INTERRUPTION, CAPTURE_DEVICE_UNAVAILABLE } = RecordingPauseReason;

const recorder = () => useRecorderStore.getState();

/** Cancels a start, and shows the reason. */
function cancelStart(take: Take, message: string): void {
  const reason = new Error(message);
  take.cancelStart(reason);
  take.managed?.dispose(reason);
  showError(message);
}

function pauseWithoutMicrophone(take: Take): void {
  const message = t('microphone.interrupted');
  if (take.phase === 'starting') return cancelStart(take, message);
  pauseRecording(CAPTURE_DEVICE_UNAVAILABLE);
  showError(message);
}

/** Captures lost system audio again, and continues a recording that has paused without it. */
async function captureAgain(
  take: Take,
  restore: () => Promise<void>,
  message: string,
  isOffered: () => boolean,
): Promise<void> {
  showError();
  try {
    await restore();
  } catch (failure) {
    if (!isOffered()) return;
    onSystemInterrupted(take, restore, message);
    if (!isGivenUp(failure)) showError(recorderErrorMessage(failure));
    return;
  }
  if (!isOffered()) return;
  offerSystemAudio();
  const { phase, pauseReason } = recorder();
  const wasPausedForThis = phase === 'paused' && pauseReason === SYSTEM_AUDIO_INTERRUPTION;
  if (take.request.source === 'system' && wasPausedForThis) await resumeRecording();
}

/**
 * Handles the loss of system audio, for example when the user stops sharing the screen. `restore` captures the system
 * audio again.
 */
function onSystemInterrupted(take: Take, restore: () => Promise<void>, message: string): void {
  const isOnlySource = take.request.source === 'system';
  if (isOnlySource && take.phase === 'starting') return cancelStart(take, message);
  const isOffered = () => take.isCurrent() && recorder().restoreSystemAudio === offer;
  // Two buttons call this function, but the browser must not open two dialogs.
  const offer = singleFlight(async () => {
    if (isOffered()) await captureAgain(take, restore, message, isOffered);
  });
  offerSystemAudio(offer, message);
  if (isOnlySource) interruptRecording(SYSTEM_AUDIO_INTERRUPTION);
}

/** Interruptions are shown only after this time, because most of them are shorter. */
const suspensionNoticeDelayMs = 8000;

/** Returns a handler that stops the recording clock while the browser delivers no sound. */
function suspensionHandler(take: Take): (isSuspended: boolean) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  take.inputsSignal.addEventListener('abort', () => clearTimeout(timer));
  const show = () => {
    if (take.isCurrent()) writeRecorder({ isSoundSuspended: take.clock.isSuspended });
  };
  return (isSuspended) => {
    clearTimeout(timer);
    if (isSuspended) {
      take.clock.suspend();
      timer = setTimeout(show, suspensionNoticeDelayMs);
      return;
    }
    take.clock.endSuspension();
    show();
  };
}

/** Returns the handlers that are called when an input is interrupted, muted or restored. */
export const interruptionHandlers = (take: Take): CaptureOptions => ({
  onStandstill: suspensionHandler(take),
  onMicrophoneInterrupted() {
    if (take.needsInputs && take.phase !== 'paused' && !pauseIfPhoneTookMicrophone())
      pauseWithoutMicrophone(take);
  },
  onMicrophoneMuted(isMuted) {
    if (take.isCurrent()) writeRecorder({ isMuted });
  },
  onSystemInterrupted(restore, message) {
    if (take.needsInputs) onSystemInterrupted(take, restore, message);
  },
  onSystemRestored() {
    if (take.isCurrent()) offerSystemAudio();
  },
});

/** Returns a handler for interruptions of the phone's own recorder. */
export const onNativeMicrophoneInterrupted =
  (take: Take) =>
  (reason: string): void => {
    if (!take.needsInputs) return;
    reportRealtimeAudio('native_microphone_interrupted', { native_reason: reason });
    // If the phone has taken the microphone, for example for a call, the recording resumes by itself later.
    const isPausedForPhone = take.phase !== 'starting' && pauseIfPhoneTookMicrophone();
    if (recorder().phase !== 'paused' && !isPausedForPhone) pauseWithoutMicrophone(take);
  };

/**
 * Interrupts the recording, because its audio track has ended. If the service manages the recording, the user can
 * continue it with another microphone.
 */
function onTrackEnded(): void {
  if (!runningTake()?.needsInputs) return;
  reportRealtimeAudio('media_track_ended');
  interruptRecording(CAPTURE_DEVICE_UNAVAILABLE);
  showError(t('errors.micDisconnected'));
}

function onTrackUnmuted(): void {
  reportRealtimeAudio('media_track_unmuted');
  wakeRealtimeAudio();
}

/** Listens for changes of the recorded track until the inputs are closed. */
export function watchTracks({ stream, phone }: TakeSound, inputsSignal: AbortSignal): void {
  watchFallbackLevels(stream, inputsSignal, phone);
  const [track] = stream.getAudioTracks();
  const options = { signal: inputsSignal };
  track?.addEventListener('mute', () => reportRealtimeAudio('media_track_muted'), options);
  track?.addEventListener('unmute', onTrackUnmuted, options);
  track?.addEventListener('ended', onTrackEnded, options);
}
