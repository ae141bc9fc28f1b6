import { stopStreamTracks } from './devices.ts';
import { openMicrophoneOrDefault } from './openStream.ts';
import { releaseMicrophonePreviews } from './previews.ts';
import { recordingHostKind } from './recordingHost.ts';
import { useMicrophoneSelectionStore } from './selection.ts';

interface MicrophoneAhead {
  deviceId: string;
  sound?: MediaTrackConstraints;
  stream: Promise<MediaStream>;
  closing: AbortController;
}

let ahead: MicrophoneAhead | undefined;

/**
 * Opens the microphone of the next recording in advance, so that the browser asks for the permission early. Resolves
 * even if the microphone can't be opened.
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
  // `takeMicrophone` or `expectMicrophone` reports the failure.
  await ahead.stream.catch(() => {});
}

/** Throws if the microphone of the next recording can't be opened. */
export async function expectMicrophone(): Promise<void> {
  await openMicrophoneAhead();
  try {
    await ahead?.stream;
  } catch (failure) {
    closeMicrophoneAhead();
    throw failure;
  }
}

/** Returns the stream of a microphone. Uses the one that was opened in advance, if it matches. */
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

/** Closes the microphone that was opened in advance, if no recording has used it. */
export function closeMicrophoneAhead(): void {
  ahead?.closing.abort();
  ahead?.stream.then(stopStreamTracks).catch(() => {});
  ahead = undefined;
}
