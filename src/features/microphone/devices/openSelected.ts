import { chooseMicrophone } from './chooseMicrophone.ts';
import { isRealMicrophoneId, type MicrophoneDevice, systemDefaultMicrophone } from './devices.ts';
import { takeMicrophone } from './openAhead.ts';
import { openMicrophoneStream } from './openStream.ts';
import { releaseMicrophonePreviews } from './previews.ts';
import { saveMicrophoneSelection } from './selection.ts';

export interface OpenMicrophone {
  stream: MediaStream;
  /** The microphone in use, which may be another than the chosen one. */
  device: MicrophoneDevice;
}

/** The failures of a microphone that is gone or taken, where the default one may still serve. */
const deviceFailures = [
  'NotFoundError',
  'OverconstrainedError',
  'NotReadableError',
  'TrackStartError',
];

function deviceInUse(stream: MediaStream, chosen: MicrophoneDevice): MicrophoneDevice {
  const track = stream.getAudioTracks()[0]!;
  const deviceId = track.getSettings().deviceId ?? '';
  return {
    deviceId: isRealMicrophoneId(deviceId) ? deviceId : chosen.deviceId,
    label: track.label || chosen.label,
  };
}

/** Opens the microphone that the user has chosen, or the default one where that cannot be had. */
export async function openSelectedMicrophone(
  signal?: AbortSignal,
  sound?: MediaTrackConstraints,
): Promise<OpenMicrophone> {
  releaseMicrophonePreviews();
  let chosen = await chooseMicrophone(signal);
  let stream: MediaStream;
  try {
    stream = await takeMicrophone(chosen.deviceId, signal, sound);
  } catch (failure) {
    const isDeviceFailure = deviceFailures.includes((failure as Error).name);
    if (chosen.deviceId === 'default' || signal?.aborted || !isDeviceFailure) throw failure;
    chosen = systemDefaultMicrophone();
    stream = await openMicrophoneStream(undefined, signal, sound);
  }
  const device = deviceInUse(stream, chosen);
  saveMicrophoneSelection(chosen.deviceId === 'default' ? chosen : device);
  return { stream, device };
}
