import { t } from '#i18n/texts.ts';
import { AudioContextStartError } from '../audio/context.ts';
import type { RecordingCapture, RecordingSource } from '../captureShapes.ts';
import { UserFacingError } from '../userFacingError.ts';
import { openMicrophoneCapture } from './microphoneCapture.ts';
import { openPlainMicrophone } from './plainMicrophone.ts';
import { openSystemAudio } from './systemAudio.ts';
import { isSystemAudioCaptureAvailable } from './systemAudioAvailability.ts';
import type { CaptureOptions, SystemAudioCapture } from './systemAudioCapture.ts';

function systemCapture({
  stream,
  behindMs,
  reopen,
  skipToNow,
  cleanup,
}: SystemAudioCapture): RecordingCapture {
  const tracks = stream.getAudioTracks();
  const enable = (enabled: boolean) => tracks.forEach((track) => (track.enabled = enabled));
  return {
    stream,
    behindMs,
    cleanup,
    pauseMicrophone: () => enable(false),
    async resumeMicrophone() {
      if (tracks.some(({ readyState }) => readyState === 'ended'))
        throw new UserFacingError(t('errors.systemAudioFailed'));
      // If the system audio was lost, open it again. Otherwise the rest of the recording would be silent.
      await reopen?.();
      skipToNow?.();
      enable(true);
      return undefined;
    },
  };
}

/** Opens the inputs of a recording as one mono track. */
export async function openRecordingCapture(
  source: RecordingSource,
  options: CaptureOptions = {},
): Promise<RecordingCapture> {
  if (source === 'microphone')
    return openMicrophoneCapture(undefined, options).catch((failure: unknown) => {
      if (failure instanceof AudioContextStartError) return openPlainMicrophone(options);
      throw failure;
    });
  if (!isSystemAudioCaptureAvailable()) throw new UserFacingError(t('errors.browserNoSystemAudio'));
  if (source === 'system') return systemCapture(await openSystemAudio(options));
  // Ignore a standstill of the system audio, because the microphone still delivers sound.
  const systemOptions = { ...options, onStandstill: undefined };
  return openMicrophoneCapture(await openSystemAudio(systemOptions), options);
}
