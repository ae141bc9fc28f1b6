import type { Moment } from '#models/moments/moment.ts';
import type { MomentDay } from './groupMomentsByDay.ts';

/** The largest number of moments in a chunk. A chunk of this size renders within one frame. */
const mostMoments = 4;

/** A day, or a part of a day with many moments. */
export interface DayChunk {
  key: string;
  day: MomentDay;
  moments: Moment[];
  /** Whether this is the first chunk of its day, which shows the heading. */
  isFirst: boolean;
}

/** Divides long days into chunks, so that the list renders only the visible parts. */
export const dayChunks = (days: MomentDay[]): DayChunk[] =>
  days.flatMap((day) => {
    const chunks: DayChunk[] = [];
    for (let from = 0; from < day.moments.length; from += mostMoments) {
      chunks.push({
        key: `${day.key}/${from}`,
        day,
        moments: day.moments.slice(from, from + mostMoments),
        isFirst: from === 0,
      });
    }
    return chunks;
  });
