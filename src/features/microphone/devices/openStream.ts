import { t } from '#i18n/texts.ts';
import { UserFacingError } from '../userFacingError.ts';
import { isRealMicrophoneId, microphoneSelectionCancelled, stopStreamTracks } from './devices.ts';

const patienceMs = 30_000;

/**
 * Settings for recording a room or a video call. Echo cancellation would remove the voices that come from the
 * loudspeaker.
 */
export const roomSound: MediaTrackConstraints = {
  echoCancellation: false,
  noiseSuppression: true,
  autoGainControl: true,
};

/** Throws if the browser has opened another microphone than the requested one. */
function checkMicrophone(stream: MediaStream, deviceId: string | undefined): MediaStream {
  const track = stream.getAudioTracks()[0];
  const opened = track?.getSettings().deviceId;
  const isOther = deviceId !== undefined && opened !== undefined && opened !== deviceId;
  if (!track || track.readyState === 'ended' || isOther)
    throw new UserFacingError(t('microphone.unavailable'));
  return stream;
}

/**
 * Opens a microphone. With "default", the system chooses the microphone. Without `sound`, the browser uses its settings
 * for calls.
 */
export function openMicrophoneStream(
  deviceId?: string,
  signal?: AbortSignal,
  sound?: MediaTrackConstraints,
): Promise<MediaStream> {
  const chosen = deviceId === 'default' ? undefined : deviceId;
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(microphoneSelectionCancelled());
    if (chosen !== undefined && !isRealMicrophoneId(chosen))
      return reject(new UserFacingError(t('microphone.unavailable')));

    let isFinished = false;
    const finish = (end: () => void) => {
      if (isFinished) return;
      isFinished = true;
      clearTimeout(timer);
      signal?.removeEventListener('abort', cancel);
      end();
    };
    const cancel = () => finish(() => reject(microphoneSelectionCancelled()));
    const timer = setTimeout(
      () => finish(() => reject(new UserFacingError(t('microphone.timeout')))),
      patienceMs,
    );
    signal?.addEventListener('abort', cancel);

    const audio = { ...sound, ...(chosen !== undefined && { deviceId: { exact: chosen } }) };
    const take = (stream: MediaStream) => {
      if (isFinished) return stopStreamTracks(stream);
      finish(() => {
        try {
          resolve(checkMicrophone(stream, chosen));
        } catch (failure) {
          stopStreamTracks(stream);
          reject(failure);
        }
      });
    };
    (async () => navigator.mediaDevices.getUserMedia({ audio }))().then(take, (failure) =>
      finish(() => reject(failure)),
    );
  });
}

/** Errors of a microphone that is missing or in use. The default microphone may still work. */
const deviceFailures = [
  'NotFoundError',
  'OverconstrainedError',
  'NotReadableError',
  'TrackStartError',
];

/** Opens a microphone, or the default one if that fails. */
export function openMicrophoneOrDefault(
  deviceId: string,
  signal?: AbortSignal,
  sound?: MediaTrackConstraints,
): Promise<MediaStream> {
  return openMicrophoneStream(deviceId, signal, sound).catch((failure: Error) => {
    if (deviceId === 'default' || signal?.aborted || !deviceFailures.includes(failure.name))
      throw failure;
    return openMicrophoneStream('default', signal, sound);
  });
}
