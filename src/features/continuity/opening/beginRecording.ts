import { endLostRecording } from '#features/microphone/native/endLostRecording.ts';
import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { newRecording } from '../device/newRecording.ts';
import { acquireRecordingControl } from '../hold/controlLock.ts';
import { ManagedRecording } from '../managedRecording.ts';
import { declineLostRecordings } from './lostRecently.ts';

/** The only version of the protocol for managed recordings that this client supports. */
export const recordingProtocolVersion = 1;

/** Whether the service can work with the current sound alone, and takes missing sound from the upload. */
export const supportsLiveOnly = ({
  durableRecoverySupported,
  liveTranscriptionOnlySupported,
}: RealtimeRecordingCapabilities): boolean =>
  durableRecoverySupported && liveTranscriptionOnlySupported;

/**
 * Creates a new recording, with its lock. The next press of "Record" then doesn't continue an earlier recording. Throws
 * if the device is full.
 */
export async function beginRecording(
  ownerId: number,
  sampleRate: number,
  capabilities: RealtimeRecordingCapabilities,
): Promise<ManagedRecording> {
  // A phone may still be recording for a page that was lost.
  await endLostRecording();
  declineLostRecordings(ownerId);
  const recording = newRecording(sampleRate);
  const control = await acquireRecordingControl(recording.id);
  if (!control) throw new Error('The lock of a new recording is missing');
  const managed = new ManagedRecording(ownerId, recording, control);
  try {
    managed.keep({
      liveTranscriptionOnly: supportsLiveOnly(capabilities),
      captureRolloverSupported: capabilities.captureRolloverSupported,
    });
    return managed;
  } catch (failure) {
    managed.dispose();
    throw failure;
  }
}

/** The recording that a press of "Record" uses: a new one, or an earlier one that is continued. */
export interface OpenedRecording {
  managed: ManagedRecording;
  /** Whether this is an earlier recording that is continued. */
  isRestored: boolean;
}
