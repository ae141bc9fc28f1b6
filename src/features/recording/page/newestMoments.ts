/*
 * Returns the latest moments first; one without a readable date counts as time 0.
 */
import type { Moment } from '#features/moments/records.ts';

const timeOf = ({ occurred_at, created_at }: Moment): number =>
  Date.parse(occurred_at ?? created_at ?? '') || 0;

export const newestMoments = (moments: Moment[], count: number): Moment[] =>
  moments.toSorted((one, other) => timeOf(other) - timeOf(one)).slice(0, count);
