/*
 * Ends the track watch, empties the shared capture state and then closes what it held. The fields
 * are read first, because afterwards only the local constants still refer to the streams.
 */
import { endCaptureTrackWatch } from './trackWatch.ts';
import { running } from '#features/recorder/running.ts';
import { stopStreamTracks } from '#features/microphone/devices/devices.ts';
import { applyRecordingKeepAlive } from '../lifecycle/keepAlive.ts';

/** Lets go of the microphone, and of all else that is recorded. */
export function releaseCapture(): void {
  endCaptureTrackWatch();
  const { inputs, stream, programStream } = running.capture;
  Object.assign(running.capture, {
    inputs: undefined,
    nativeMicrophone: undefined,
    stream: undefined,
    programStream: undefined,
  });
  inputs?.cleanup();
  // A stream that is also `programStream` isn't stopped here.
  if (stream && stream !== programStream) stopStreamTracks(stream);
  applyRecordingKeepAlive();
}
