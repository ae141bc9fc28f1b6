import {
  listMicrophones,
  type MicrophoneDevice,
  microphoneSelectionCancelled,
  stopStreamTracks,
} from './devices.ts';
import { openMicrophoneStream } from './openStream.ts';

/**
 * Returns the microphones with their labels. Browsers hide the labels until a microphone has been opened, so open one
 * if necessary.
 */
export async function listLabelledMicrophones(signal?: AbortSignal): Promise<MicrophoneDevice[]> {
  let devices = await listMicrophones();
  if (devices.length === 0 || devices.some(({ label }) => label === '')) {
    const stream = await openMicrophoneStream(undefined, signal);
    try {
      devices = await listMicrophones();
    } finally {
      stopStreamTracks(stream);
    }
  }
  if (signal?.aborted) throw microphoneSelectionCancelled();
  return devices.filter(({ label }) => label !== '');
}
