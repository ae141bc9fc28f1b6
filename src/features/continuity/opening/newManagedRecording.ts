import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { ManagedRecording } from '../managedRecording.ts';
import { declineLostRecordings } from './lostRecently.ts';

/** The only form of managed recordings that this client speaks. */
export const recordingProtocolVersion = 1;

/** Whether the service is content with what is said now, and takes the rest from the upload. */
export const supportsLiveOnly = ({
  durableRecoverySupported,
  liveTranscriptionOnlySupported,
}: RealtimeRecordingCapabilities): boolean =>
  durableRecoverySupported && liveTranscriptionOnlySupported;

/** Whoever begins anew means no earlier recording any more. */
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

/** What a start goes on with. */
export interface OpenedRecording {
  managed: ManagedRecording;
  /** An earlier recording goes on. */
  isRestored: boolean;
}
