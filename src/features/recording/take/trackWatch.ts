/*
 * Turns events of the recorded stream's first audio track into reports, a resumed audio context or
 * an interrupted recording. The module holds one abort controller for the current watch, and its
 * signal removes the track listeners. Starting a watch ends the former one, so two recordings
 * never have listeners at the same time.
 */
import { t } from '#texts/texts.ts';
import { reportRealtimeAudio } from '#features/realtime/audio/report.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { watchFallbackLevels } from '#features/recorder/fallbackLevels.ts';
import type { IsCurrent } from '#features/recorder/current.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import { showError } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

let watching = new AbortController();

export const endCaptureTrackWatch = (): void => watching.abort();

/** A recording that the service manages pauses here, and can go on with another microphone. */
function loseMicrophone(): void {
  reportRealtimeAudio('media_track_ended');
  const { recording, stopRecording } = useRecorderStore.getState();
  const pauseReason = RecordingPauseReason.CAPTURE_DEVICE_UNAVAILABLE;
  // The error below is shown even if no recording is running.
  if (recording) stopRecording({ reason: 'interrupted', pauseReason });
  showError(t('errors.micDisconnected'));
}

function hearAgain(): void {
  reportRealtimeAudio('media_track_unmuted');
  const { context } = channel.audio;
  // A failed resume is ignored, and the next unmute tries again.
  if (context && context.state !== 'running') context.resume().catch(() => undefined);
}

/** Watches what a recording hears, until the recording ends or the next one begins. */
export function watchCaptureTracks(
  stream: MediaStream,
  isCurrent: IsCurrent,
  native?: NativeRecorderCapture,
): void {
  endCaptureTrackWatch();
  // An aborted controller stays aborted, and listeners added with its signal would never be
  // registered, so each watch needs a new one.
  watching = new AbortController();
  const { signal } = watching;
  watchFallbackLevels(stream, signal, native);
  // `isCurrent` is asked when the event fires, not when the listener is added.
  const whileCurrent = (act: () => void) => () => {
    if (isCurrent()) act();
  };
  const [track] = stream.getAudioTracks();
  const muted = () => reportRealtimeAudio('media_track_muted');
  track?.addEventListener('mute', whileCurrent(muted), { signal });
  track?.addEventListener('unmute', whileCurrent(hearAgain), { signal });
  track?.addEventListener('ended', whileCurrent(loseMicrophone), { signal });
}
