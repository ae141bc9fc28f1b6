import { t } from '#i18n/texts.ts';
import type { RecordingCapture } from '../captureShapes.ts';
import { stopStreamTracks } from '../devices/devices.ts';
import { openSelectedMicrophone } from '../devices/openSelected.ts';
import { watchMicrophoneDevice } from '../devices/watchDevice.ts';
import { UserFacingError } from '../userFacingError.ts';
import type { CaptureOptions } from './systemAudioCapture.ts';

/** The microphone as it is, for browsers that run no audio context: Firefox does not where nothing can play sound. */
export async function openPlainMicrophone({
  signal,
  microphoneSound,
  onMicrophoneInterrupted,
  onMicrophoneMuted,
}: CaptureOptions): Promise<RecordingCapture> {
  const { stream, device } = await openSelectedMicrophone(signal, microphoneSound);
  const watch = () =>
    watchMicrophoneDevice(stream, device, {
      onLost: () => onMicrophoneInterrupted?.(),
      onMuted: onMicrophoneMuted,
    });
  let unwatch = watch();
  const enable = (enabled: boolean) =>
    stream.getAudioTracks().forEach((track) => (track.enabled = enabled));
  return {
    stream,
    microphone: device,
    isPlain: true,
    pauseMicrophone: () => enable(false),
    async resumeMicrophone() {
      if (!stream.getAudioTracks().some(({ readyState }) => readyState === 'live'))
        throw new UserFacingError(t('microphone.unavailable'));
      // Once it was lost, nobody watched it any more.
      unwatch();
      unwatch = watch();
      enable(true);
      return device;
    },
    cleanup() {
      unwatch();
      stopStreamTracks(stream);
    },
  };
}
