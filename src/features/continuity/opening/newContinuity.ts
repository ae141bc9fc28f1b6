import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { ManagedRecordingContinuity } from '../managedRecording.ts';

/** The only form of managed recordings that this client speaks. */
export const recordingProtocolVersion = 1;

/** Whether the service is content with what is said now, and takes the rest from the upload. */
export const supportsLiveOnly = ({
  durableRecoverySupported,
  liveTranscriptionOnlySupported,
}: RealtimeRecordingCapabilities): boolean =>
  durableRecoverySupported && liveTranscriptionOnlySupported;

export function newContinuity(
  ownerId: number,
  sampleRate: number,
  capabilities: RealtimeRecordingCapabilities,
): ManagedRecordingContinuity {
  const continuity = new ManagedRecordingContinuity(ownerId, sampleRate);
  continuity.note({
    liveTranscriptionOnly: supportsLiveOnly(capabilities),
    captureRolloverSupported: capabilities.captureRolloverSupported,
  });
  return continuity;
}

/** What a start goes on with. */
export interface OpenedContinuity {
  continuity: ManagedRecordingContinuity;
  /** An earlier recording goes on. */
  isRestored: boolean;
}
