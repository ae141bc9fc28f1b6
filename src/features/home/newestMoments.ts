import type { Moment } from '#models/moments/moment.ts';

/** When it happened, in milliseconds; 0 when nobody knows. */
export const momentTime = ({ occurred_at, created_at }: Moment): number =>
  Date.parse(occurred_at ?? created_at ?? '') || 0;

export const newestMoments = (moments: Moment[], count: number): Moment[] =>
  moments.toSorted((one, other) => momentTime(other) - momentTime(one)).slice(0, count);
