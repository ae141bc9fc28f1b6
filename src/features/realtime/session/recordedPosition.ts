import { currentTake } from '#features/recorderState/currentTake.ts';
import { channel } from '../channel/channel.ts';
import { markAudioIncomplete } from '../channel/incompleteAudio.ts';

/** How much of the recording exists already, in milliseconds: the longest that this device or the service knows of. */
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

/** So much live sound may be missing before the words that follow are moved to their place. */
export const placeToleranceMs = 2000;

/**
 * Live sound goes on where it broke off, although the recording may have gone on without it. Tells whether that is so, and
 * then lets what follows be moved behind all that was recorded.
 */
export function placeAfterEarlierSound(recordedMs: number): boolean {
  const { managed } = channel;
  if (!managed?.liveOnly) return false;
  if (recordedMs - Number(managed.segment.mediaStartMs) <= placeToleranceMs) return false;
  managed.liveEdgeRequired = true;
  channel.isClockPending = true;
  return true;
}

/** The recording has gone on while no live sound came in: its words follow later, and those of now have their place behind it. */
export function placeAfterMissedSound(): void {
  const { managed } = channel;
  if (!managed?.liveOnly) return markAudioIncomplete();
  currentTake()?.detachFromRealtimeClock();
  managed.liveEdgeRequired = true;
  channel.isClockPending = true;
}
