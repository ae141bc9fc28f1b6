import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ManagedRecordingContinuity } from '../managed/continuity.ts';

/** Why a recording cannot go on any more, if that is so. */
export function endOf({
  snapshot,
  stopping,
}: ManagedRecordingContinuity): 'recording_finished' | 'recording_stopping' | undefined {
  const hasEnded =
    snapshot?.state === RecordingState.STOPPED || snapshot?.state === RecordingState.CANCELLED;
  if (hasEnded) return 'recording_finished';
  return stopping ? 'recording_stopping' : undefined;
}

/** The service has never heard of the recording, as far as this device knows. */
export const wasNeverAttached = ({ generation, snapshot }: ManagedRecordingContinuity): boolean =>
  generation === 0n && !snapshot;
