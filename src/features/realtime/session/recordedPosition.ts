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

/** If less live sound than this is missing, the position of the following words stays as it is. */
export const placeToleranceMs = 2000;

/**
 * Moves new live sound behind all earlier sound if the recording had continued without live sound. Returns whether it
 * was moved.
 */
export function placeAfterEarlierSound(recordedMs: number): boolean {
  const { managed } = channel;
  if (!managed?.liveOnly) return false;
  if (recordedMs - Number(managed.segment.mediaStartMs) <= placeToleranceMs) return false;
  managed.liveEdgeRequired = true;
  channel.isClockPending = true;
  return true;
}

/**
 * Moves new live sound behind an interruption in which only the recording continued. The missing words follow with the
 * upload.
 */
export function placeAfterMissedSound(): void {
  const { managed } = channel;
  if (!managed?.liveOnly) return markAudioIncomplete();
  currentTake()?.detachFromRealtimeClock();
  managed.liveEdgeRequired = true;
  channel.isClockPending = true;
}
