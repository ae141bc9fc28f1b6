import { singleFlight } from '#base/singleFlight.ts';
import { managedRecording, wakeRealtimeAudio } from '#features/realtime/transcription.ts';
import { reportRealtimeAudio } from '#features/realtime/audio/report.ts';
import { interruptCaptureInput } from '#features/recorderState/phoneAudioSession.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { t } from '#i18n/texts.ts';
import { isGivenUp } from '#features/microphone/sources/failures.ts';
import type { CaptureOptions } from '#features/microphone/sources/systemAudioCapture.ts';
import { offerSystemAudio, showError } from '#features/recorderState/changes.ts';
import type { TakeSound } from '#features/recorderState/currentTake.ts';
import { watchFallbackLevels } from '#features/recorderState/fallbackLevels.ts';
import { recorderErrorMessage } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { interruptRecording, pauseRecording, resumeRecording } from '../control/pause.ts';
import { runningTake, type Take } from '../take/take.ts';

const { SYSTEM_AUDIO_INTERRUPTION, CAPTURE_DEVICE_UNAVAILABLE } = RecordingPauseReason;

const recorder = () => useRecorderStore.getState();

/** Ends a start from outside, with what the user is told about it. */
function abortStart(take: Take, message: string): void {
  const reason = new Error(message);
  take.leaveStart(reason);
  managedRecording()?.dispose(reason);
  showError(message);
}

function pauseWithoutMicrophone(take: Take): void {
  const message = t('microphone.interrupted');
  if (take.phase === 'starting') return abortStart(take, message);
  pauseRecording(CAPTURE_DEVICE_UNAVAILABLE);
  showError(message);
}

/** The user ended the sharing of the screen, or the device that of its sound: `restore` asks for it again. */
function onSystemInterrupted(take: Take, restore: () => Promise<void>, message: string): void {
  const isAllThereIs = take.request.source === 'system';
  if (isAllThereIs && take.phase === 'starting') return abortStart(take, message);
  // Two buttons offer this, and each call would open a dialog of the browser.
  const restoreSystemAudio = singleFlight(async (): Promise<void> => {
    const isOpen = () => take.isCurrent() && recorder().restoreSystemAudio === restoreSystemAudio;
    if (!isOpen()) return;
    showError();
    try {
      await restore();
    } catch (failure) {
      if (!isOpen()) return;
      onSystemInterrupted(take, restore, message);
      if (!isGivenUp(failure)) showError(recorderErrorMessage(failure));
      return;
    }
    if (!isOpen()) return;
    offerSystemAudio();
    const { phase, pauseReason } = recorder();
    if (isAllThereIs && phase === 'paused' && pauseReason === SYSTEM_AUDIO_INTERRUPTION)
      await resumeRecording();
  });
  offerSystemAudio(restoreSystemAudio, message);
  if (!isAllThereIs) return;
  interruptRecording(SYSTEM_AUDIO_INTERRUPTION);
}

/** Most often the sound is back by then. */
const standstillPatienceMs = 8000;

/** While the browser has stopped the sound, nothing is recorded, and the time does not count. */
function standstillOf(take: Take): (standsStill: boolean) => void {
  let telling: ReturnType<typeof setTimeout> | undefined;
  take.hearing.addEventListener('abort', () => clearTimeout(telling));
  const show = () => {
    if (take.isCurrent()) writeRecorder({ standsStill: take.clock.standsStill });
  };
  return (standsStill) => {
    clearTimeout(telling);
    if (standsStill) {
      take.clock.stand();
      telling = setTimeout(show, standstillPatienceMs);
      return;
    }
    take.clock.goOn();
    show();
  };
}

/** What the recorder does when one of its inputs is lost. */
export const interruptionHandlers = (take: Take): CaptureOptions => ({
  onStandstill: standstillOf(take),
  onMicrophoneInterrupted() {
    if (take.isListening && take.phase !== 'paused' && !interruptCaptureInput())
      pauseWithoutMicrophone(take);
  },
  onMicrophoneMuted(isMuted) {
    if (take.isCurrent()) writeRecorder({ isMuted });
  },
  onSystemInterrupted(restore, message) {
    if (take.isListening) onSystemInterrupted(take, restore, message);
  },
  onSystemRestored() {
    if (take.isCurrent()) offerSystemAudio();
  },
});

/** What interrupts a phone that records by itself. */
export const onNativeMicrophoneInterrupted =
  (take: Take) =>
  (reason: string): void => {
    if (!take.isListening) return;
    reportRealtimeAudio('native_microphone_interrupted', { native_reason: reason });
    const isKept = take.phase === 'starting' || !interruptCaptureInput();
    if (recorder().phase !== 'paused' && isKept) pauseWithoutMicrophone(take);
  };

/** A recording that the service manages pauses here, and can go on with another microphone. */
function loseTrack(): void {
  if (!runningTake()?.isListening) return;
  reportRealtimeAudio('media_track_ended');
  interruptRecording(CAPTURE_DEVICE_UNAVAILABLE);
  showError(t('errors.micDisconnected'));
}

function hearAgain(): void {
  reportRealtimeAudio('media_track_unmuted');
  wakeRealtimeAudio();
}

/** Watches what a recording hears, for as long as it does. */
export function watchTracks({ stream, phone }: TakeSound, hearing: AbortSignal): void {
  watchFallbackLevels(stream, hearing, phone);
  const [track] = stream.getAudioTracks();
  const options = { signal: hearing };
  track?.addEventListener('mute', () => reportRealtimeAudio('media_track_muted'), options);
  track?.addEventListener('unmute', hearAgain, options);
  track?.addEventListener('ended', loseTrack, options);
}
