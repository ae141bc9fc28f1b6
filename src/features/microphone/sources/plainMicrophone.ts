import { t } from '#i18n/texts.ts';
import type { RecordingCapture } from '../captureShapes.ts';
import { stopStreamTracks } from '../devices/devices.ts';
import { openSelectedMicrophone } from '../devices/openSelected.ts';
import { watchMicrophoneDevice } from '../devices/watchDevice.ts';
import { UserFacingError } from '../userFacingError.ts';
import type { CaptureOptions } from './systemAudioCapture.ts';

/**
 * Opens the microphone without an audio context. Needed in Firefox, which runs no audio context on a device without a
 * sound output.
 */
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
      // The watch ends when the microphone is lost, so start a new one.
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
