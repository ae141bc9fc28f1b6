import { chooseMicrophone } from './chooseMicrophone.ts';
import { isRealMicrophoneId, type MicrophoneDevice } from './devices.ts';
import { takeMicrophone } from './openAhead.ts';
import { releaseMicrophonePreviews } from './previews.ts';

export interface OpenMicrophone {
  stream: MediaStream;
  /** The microphone in use. This may not be the chosen one. */
  device: MicrophoneDevice;
}

function deviceInUse(stream: MediaStream, chosen: MicrophoneDevice): MicrophoneDevice {
  const track = stream.getAudioTracks()[0]!;
  const deviceId = track.getSettings().deviceId ?? chosen.deviceId;
  return {
    deviceId: isRealMicrophoneId(deviceId) ? deviceId : 'default',
    label: track.label || chosen.label,
  };
}

/**
 * Opens the microphone that the user has chosen, or the default one if that fails. The choice is kept for the next
 * recording.
 */
export async function openSelectedMicrophone(
  signal?: AbortSignal,
  sound?: MediaTrackConstraints,
): Promise<OpenMicrophone> {
  releaseMicrophonePreviews();
  const chosen = await chooseMicrophone(signal);
  const stream = await takeMicrophone(chosen.deviceId, signal, sound);
  return { stream, device: deviceInUse(stream, chosen) };
}
