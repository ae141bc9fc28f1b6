import { currentTake } from '#features/recorder/currentTake.ts';
import { channel } from '../channel/channel.ts';
import { markAudioIncomplete } from '../channel/incompleteAudio.ts';

/** How much of the recording exists already, in milliseconds: the longest that this device or the service knows of. */
export function recordedEarlierMs(): number {
  if (!channel.continuity) return 0;
  const { cursor, segment, snapshot, kept } = channel.continuity;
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
  const { continuity } = channel;
  if (!continuity?.liveOnly) return false;
  if (recordedMs - Number(continuity.segment.mediaStartMs) <= placeToleranceMs) return false;
  continuity.liveEdgeRequired = true;
  channel.isClockPending = true;
  return true;
}

/** The recording has gone on while no live sound came in: its words follow later, and those of now have their place behind it. */
export function placeAfterMissedSound(): void {
  const { continuity } = channel;
  if (!continuity?.liveOnly) return markAudioIncomplete();
  currentTake()?.countAlone();
  continuity.liveEdgeRequired = true;
  channel.isClockPending = true;
}
