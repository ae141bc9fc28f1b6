import { t } from '#texts/texts.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { IsCurrent } from '../core/current.ts';
import type { NativeRecorderCapture } from '../native/capture.ts';
import { useRecorderStore } from '../recorderStore.ts';

let watching = new AbortController();

export const endCaptureTrackWatch = (): void => watching.abort();

/** A recording that the service manages pauses here, and can go on with another microphone. */
function loseMicrophone(): void {
  const { recording, stopRecording } = useRecorderStore.getState();
  useRecorderStore.setState({ error: t('errors.micDisconnected') });
  if (!recording) return;
  const pauseReason = RecordingPauseReason.CAPTURE_DEVICE_UNAVAILABLE;
  stopRecording({ reason: 'interrupted', pauseReason });
}

/** Watches what a recording hears, until the recording ends or the next one begins. */
export function watchCaptureTracks(
  stream: MediaStream,
  isCurrent: IsCurrent,
  _native?: NativeRecorderCapture,
): void {
  endCaptureTrackWatch();
  watching = new AbortController();
  const { signal } = watching;
  const whileCurrent = (act: () => void) => () => {
    if (isCurrent()) act();
  };
  const [track] = stream.getAudioTracks();
  track?.addEventListener('ended', whileCurrent(loseMicrophone), { signal });
}
