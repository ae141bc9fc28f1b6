import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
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

/** Creates a new managed recording. The next press of "Record" then doesn't continue an earlier recording. */
export function newManagedRecording(
  ownerId: number,
  sampleRate: number,
  capabilities: RealtimeRecordingCapabilities,
): ManagedRecording {
  declineLostRecordings(ownerId);
  const managed = new ManagedRecording(ownerId, sampleRate);
  managed.note({
    liveTranscriptionOnly: supportsLiveOnly(capabilities),
    captureRolloverSupported: capabilities.captureRolloverSupported,
  });
  return managed;
}

/** The recording that a press of "Record" uses: a new one, or an earlier one that is continued. */
export interface OpenedRecording {
  managed: ManagedRecording;
  /** Whether this is an earlier recording that is continued. */
  isRestored: boolean;
}
