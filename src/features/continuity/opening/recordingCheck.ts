import {
  type RealtimeRecordingSnapshot,
  RecordingResumeMode,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { hasEnded } from '../managedRecording.ts';

/** Returns why the recording can't be continued, or undefined if it can. */
export function endOf({
  snapshot,
  stopping,
}: ManagedRecording): 'recording_finished' | 'recording_stopping' | undefined {
  if (hasEnded(snapshot)) return 'recording_finished';
  return stopping ? 'recording_stopping' : undefined;
}

/** Whether the user has paused the recording. The service may not know this yet, so the stored intent comes first. */
export function isPausedByUser({ kept, snapshot }: ManagedRecording): boolean {
  if (kept.captureIntent) return kept.captureIntent === 'paused';
  const { state, resumeMode } = snapshot ?? {};
  const isPaused = state === RecordingState.PAUSED || state === RecordingState.PAUSING;
  return isPaused && resumeMode === RecordingResumeMode.USER_CONFIRMATION;
}

/** Whether the service doesn't know the recording yet, as far as this device can tell. */
export const wasNeverAttached = ({ generation, snapshot }: ManagedRecording): boolean =>
  generation === 0n && !snapshot;

/** Whether the service has stored any audio of the recording. */
export function hasDurableAudio({ watermarks }: RealtimeRecordingSnapshot): boolean {
  const { sequence = 0n, mediaEndMs = 0n } = watermarks?.durableAudio ?? {};
  return sequence > 0n || mediaEndMs > 0n;
}
