import type { Moment } from '#models/moments/moment.ts';

/** Returns when the moment happened, in milliseconds since 1970, or 0 if the time is unknown. */
export const momentTime = ({ occurred_at, created_at }: Moment): number =>
  Date.parse(occurred_at ?? created_at ?? '') || 0;

export const newestMoments = (moments: Moment[], count: number): Moment[] =>
  moments.toSorted((one, other) => momentTime(other) - momentTime(one)).slice(0, count);
