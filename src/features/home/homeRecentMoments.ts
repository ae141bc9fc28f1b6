import { timelineStatus } from '#features/moments/timeline/row/timelineStatus.ts';
import type { Moment } from '#models/moments/moment.ts';
import { momentTime } from './newestMoments.ts';

const week = 7 * 24 * 60 * 60 * 1000;

/** Returns how many moments to show in a list with this height in pixels, or 4 while the height is unknown. */
export const homeRecentMomentLimit = (height: number): number =>
  height > 0 ? Math.floor(height / 60) + 1 : 4;

/** Returns moments that already have a summary: first those of the last seven days, then older ones. */
export function homeRecentMoments(
  moments: Moment[],
  summaryJobs: Record<number, unknown> = {},
  limit = 4,
): Moment[] {
  const isRecent = (moment: Moment) => Date.now() - momentTime(moment) <= week;
  const finished = moments.filter(
    (moment) => timelineStatus(moment, summaryJobs) === 'done' && moment.summary?.trim(),
  );
  return [...finished.filter(isRecent), ...finished.filter((moment) => !isRecent(moment))].slice(
    0,
    limit,
  );
}
