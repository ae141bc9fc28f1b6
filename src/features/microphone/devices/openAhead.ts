import { stopStreamTracks } from './devices.ts';
import { recordingHostKind } from './recordingHost.ts';
import { openMicrophoneOrDefault } from './openStream.ts';
import { releaseMicrophonePreviews } from './previews.ts';
import { useMicrophoneSelectionStore } from './selection.ts';

interface MicrophoneAhead {
  deviceId: string;
  sound?: MediaTrackConstraints;
  stream: Promise<MediaStream>;
  closing: AbortController;
}

let ahead: MicrophoneAhead | undefined;

/**
 * Asks the browser for the microphone of a recording before anything else is done for it. Other hosts ask the user
 * first. Settles when the microphone is open, or is known not to open.
 */
export async function openMicrophoneAhead(sound?: MediaTrackConstraints): Promise<void> {
  if (recordingHostKind() !== 'web') return;
  const { deviceId = 'default' } = useMicrophoneSelectionStore.getState().selected ?? {};
  if (ahead?.deviceId !== deviceId || ahead.sound !== sound) {
    closeMicrophoneAhead();
    releaseMicrophonePreviews();
    const closing = new AbortController();
    const stream = openMicrophoneOrDefault(deviceId, closing.signal, sound);
    ahead = { deviceId, sound, stream, closing };
  }
  // Whoever takes the microphone learns of the failure.
  await ahead.stream.catch(() => {});
}

/** Fails where the recording that is to begin would hear nothing. */
export async function expectMicrophone(): Promise<void> {
  await openMicrophoneAhead();
  try {
    await ahead?.stream;
  } catch (failure) {
    closeMicrophoneAhead();
    throw failure;
  }
}

/** The microphone, which may be opening already. */
export function takeMicrophone(
  deviceId: string,
  signal?: AbortSignal,
  sound?: MediaTrackConstraints,
): Promise<MediaStream> {
  if (ahead?.deviceId !== deviceId || ahead.sound !== sound)
    return openMicrophoneOrDefault(deviceId, signal, sound);
  const { stream, closing } = ahead;
  ahead = undefined;
  signal?.addEventListener('abort', () => closing.abort());
  return stream;
}

/** Nobody has taken it. */
export function closeMicrophoneAhead(): void {
  ahead?.closing.abort();
  ahead?.stream.then(stopStreamTracks).catch(() => {});
  ahead = undefined;
}
