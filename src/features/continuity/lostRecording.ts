import {
  type RealtimeRecordingSnapshot,
  RecordingResumeMode,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import type { KeptRecording } from './device/keptRecording.ts';

/* Questions about a stored recording. They change nothing, and need no lock. */

/**
 * What happens to a recording whose page was lost:
 *
 * - `unconfirmed`: "Record" asks the service whether it knows the recording.
 * - `continuable`: "Record" continues the recording, or a notice offers it.
 * - `toEnd`: The recovery ends the recording without its last sound.
 * - `stopping`: The recovery sends the last sound, and ends the recording.
 * - `leftToService`: The recovery ends the recording without its last sound, unless the service has ended it by itself.
 * - `over`: The service refuses the recording or no longer knows it, or its moment was deleted.
 *
 * The sound of an archived recording (`recoveryOnly`) is saved first, and the recording is never continued.
 */
export type LostRecordingStatus =
  | 'unconfirmed'
  | 'continuable'
  | 'toEnd'
  | 'stopping'
  | 'leftToService'
  | 'over';

/** A recording that last captured sound longer ago than this is ended instead of continued. */
const forgottenAfterMs = 24 * 60 * 60_000;

/** After this many failed attempts to continue a recording, it is stopped. */
export const maxResumeFailures = 2;

export function statusOf(recording: KeptRecording): LostRecordingStatus {
  const { recoveryBlocked, backendMissing, orphanedMomentId, snapshot } = recording;
  if (recoveryBlocked || backendMissing || orphanedMomentId !== undefined) return 'over';
  if (isStopping(recording)) return recording.stopRecoveryHandOff ? 'leftToService' : 'stopping';
  if (hasEnded(snapshot)) return 'leftToService';
  if (recording.generation === 0n || !recording.start) return 'unconfirmed';
  return shouldEndAfterPageLoss(recording) ? 'toEnd' : 'continuable';
}

const shouldEndAfterPageLoss = (recording: KeptRecording): boolean =>
  recording.endAfterPageLoss || Date.now() - lastCapturedAtMs(recording) > forgottenAfterMs;

export const hasEnded = (snapshot?: RealtimeRecordingSnapshot): boolean =>
  snapshot?.state === RecordingState.STOPPED || snapshot?.state === RecordingState.CANCELLED;

export const isStopping = ({ stopRequested, snapshot }: KeptRecording): boolean =>
  stopRequested || snapshot?.state === RecordingState.STOPPING;

/** Whether the service needs only the current sound. Missing sound comes later with the upload. */
export const isLiveOnly = ({ liveTranscriptionOnly, snapshot }: KeptRecording): boolean =>
  snapshot?.liveTranscriptionOnlyEnabled ?? liveTranscriptionOnly;

/** Whether the recording is being stopped, because attempts to continue it have failed. */
export const isResumeAbandoned = (recording: KeptRecording): boolean =>
  recording.resumeFailures >= maxResumeFailures && isStopping(recording);

/** Returns why the recording can't be continued, or undefined if it can. */
export function endOf(
  recording: KeptRecording,
): 'recording_finished' | 'recording_stopping' | undefined {
  if (hasEnded(recording.snapshot)) return 'recording_finished';
  return isStopping(recording) ? 'recording_stopping' : undefined;
}

/** Whether the user has paused the recording. The service may not know this yet, so the stored intent comes first. */
export function isPausedByUser({ captureIntent, snapshot }: KeptRecording): boolean {
  if (captureIntent) return captureIntent === 'paused';
  const { state, resumeMode } = snapshot ?? {};
  const isPaused = state === RecordingState.PAUSED || state === RecordingState.PAUSING;
  return isPaused && resumeMode === RecordingResumeMode.USER_CONFIRMATION;
}

/** Whether the service doesn't know the recording yet, as far as this device can tell. */
export const wasNeverAttached = ({ generation, snapshot }: KeptRecording): boolean =>
  generation === 0n && !snapshot;

/** Whether the service has stored any audio of the recording. */
export function hasAudioInService({ watermarks }: RealtimeRecordingSnapshot): boolean {
  const { sequence = 0n, mediaEndMs = 0n } = watermarks?.durableAudio ?? {};
  return sequence > 0n || mediaEndMs > 0n;
}

/** Returns how long the recording had lasted at the end of its last frame, including pauses. */
export function capturedUntilMs({
  segment,
  cursor,
}: Pick<KeptRecording, 'segment' | 'cursor'>): number {
  return Number(segment.elapsedStartMs + cursor.mediaEndMs - segment.mediaStartMs);
}

/** Returns when the recording last captured sound, in milliseconds since the epoch. */
export const lastCapturedAtMs = (recording: KeptRecording): number =>
  Math.max(recording.recordedAt ?? 0, recording.startedAt + capturedUntilMs(recording));
