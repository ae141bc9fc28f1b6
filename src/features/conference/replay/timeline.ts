import { clamp } from '#base/clamp.ts';
import { formatClock } from '#i18n/formatClock.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';

/** Moves a replay to a position in the whole recording, even if that position is in another file. */
export interface ReplaySeekHandle {
  seekTo: (positionMs: number, options?: { play?: boolean }) => void;
}

type Parts = Pick<ConferenceReplayAccessRecord, 'parts'>;

/** Returns where each part begins in the whole recording, in milliseconds. */
export function replayPartOffsets({ parts }: Parts): number[] {
  let offset = 0;
  return parts.map((part) => {
    const begins = offset;
    offset += part.duration_ms;
    return begins;
  });
}

export const replayDuration = ({ parts, duration_ms }: Parts & { duration_ms: number }): number =>
  Math.max(
    duration_ms,
    parts.reduce((sum, part) => sum + part.duration_ms, 0),
  );

/** Finds the part that contains a position of the whole recording, and the position within that part. */
export function locateReplayPosition(
  access: Parts & { duration_ms: number },
  positionMs: number,
): { index: number; offsetMs: number; localMs: number } {
  const clampedMs = clamp(positionMs, 0, replayDuration(access));
  const offsets = replayPartOffsets(access);
  const holding = access.parts.findIndex(
    (part, index) => clampedMs >= offsets[index]! && clampedMs < offsets[index]! + part.duration_ms,
  );
  const index = holding < 0 ? access.parts.length - 1 : holding;
  const offsetMs = offsets[index]!;
  return { index, offsetMs, localMs: clampedMs - offsetMs };
}

/** Formats a time without hours, such as "62:05". */
export const formatReplayClock = (seconds: number): string =>
  formatClock(seconds, { hours: false });
