import type { Moment } from '#models/moments/moment.ts';
import type { MomentDay } from './groupMomentsByDay.ts';

/** Few enough that a chunk appears within a frame. */
const mostMoments = 4;

/** A day, or a stretch of one with very many moments. */
export interface DayChunk {
  key: string;
  day: MomentDay;
  moments: Moment[];
  /** It begins the day, and so has its heading. */
  isFirst: boolean;
}

/** Cuts long days into chunks, so that a list of any days can leave out what is far from the view. */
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
