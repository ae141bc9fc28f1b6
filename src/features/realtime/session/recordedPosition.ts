import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { channel } from '../channel/channel.ts';
import { markAudioIncomplete } from '../channel/incompleteAudio.ts';

/**
 * Returns how much of the recording exists already, in milliseconds. Uses the largest value that this device or the
 * service knows.
 */
export function recordedEarlierMs(): number {
  if (!channel.managed) return 0;
  const { cursor, segment, snapshot, kept } = channel.managed;
  const ends = [
    cursor.mediaEndMs,
    segment.mediaStartMs,
    snapshot?.captureBoundary?.mediaEndMs,
    snapshot?.watermarks?.durableAudio?.mediaEndMs,
    snapshot?.watermarks?.confirmedAudio?.mediaEndMs,
  ];
  return Math.max(kept.recordedMs ?? 0, ...ends.map((end = 0n) => Number(end)));
}

/** The position of new live sound is moved only if more live sound than this is missing before it. */
export const placeToleranceMs = 2000;

/** Lets live transcription continue with the sound that comes in now, and skip the sound before it. */
export function skipToCurrentSound(managed: ManagedRecording): void {
  managed.liveEdgeRequired = true;
  channel.isClockPending = true;
}

/** Moves the position of new live sound to the end of all earlier sound. Returns whether this was necessary. */
export function placeAfterEarlierSound(recordedMs: number): boolean {
  const { managed } = channel;
  if (!managed?.liveOnly) return false;
  if (recordedMs - Number(managed.segment.mediaStartMs) <= placeToleranceMs) return false;
  skipToCurrentSound(managed);
  return true;
}

/**
 * Moves the position of new live sound to the end of an interruption in which only the file was recorded. The upload
 * supplies the missing words.
 */
export function placeAfterMissedSound(): void {
  const { managed } = channel;
  if (!managed?.liveOnly) return markAudioIncomplete();
  currentTake()?.detachFromRealtimeClock();
  skipToCurrentSound(managed);
}
