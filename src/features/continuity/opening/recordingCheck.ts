import {
  type RealtimeRecordingSnapshot,
  RecordingResumeMode,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { hasEnded } from '../managedRecording.ts';

/** Why a recording cannot go on any more, if that is so. */
export function endOf({
  snapshot,
  stopping,
}: ManagedRecording): 'recording_finished' | 'recording_stopping' | undefined {
  if (hasEnded(snapshot)) return 'recording_finished';
  return stopping ? 'recording_stopping' : undefined;
}

/** Whether it waits for a word of its user, whose last wish may not have reached the service. */
export function isPausedByUser({ kept, snapshot }: ManagedRecording): boolean {
  if (kept.captureIntent) return kept.captureIntent === 'paused';
  const { state, resumeMode } = snapshot ?? {};
  const isPaused = state === RecordingState.PAUSED || state === RecordingState.PAUSING;
  return isPaused && resumeMode === RecordingResumeMode.USER_CONFIRMATION;
}

/** The service has never heard of the recording, as far as this device knows. */
export const wasNeverAttached = ({ generation, snapshot }: ManagedRecording): boolean =>
  generation === 0n && !snapshot;

/** Whether the service holds any audio of a recording. */
export function hasDurableAudio({ watermarks }: RealtimeRecordingSnapshot): boolean {
  const { sequence = 0n, mediaEndMs = 0n } = watermarks?.durableAudio ?? {};
  return sequence > 0n || mediaEndMs > 0n;
}
