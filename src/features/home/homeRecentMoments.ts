import type { Moment } from '#models/moments/moment.ts';
import { timelineStatus } from '#features/moments/timeline/row/timelineStatus.ts';
import { momentTime } from './newestMoments.ts';

const week = 7 * 24 * 60 * 60 * 1000;

/** How many of them a list has room for, by its height in pixels. */
export const homeRecentMomentLimit = (height: number): number =>
  height > 0 ? Math.floor(height / 60) + 1 : 4;

/** What has been summed up already: first what is not older than a week, then the rest. */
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
