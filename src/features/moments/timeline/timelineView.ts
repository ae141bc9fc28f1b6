import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import type { Moment } from '#models/moments/moment.ts';
import { dayKey } from '#ui/calendar/dayKey.ts';
import { momentDate } from './groupMomentsByDay.ts';
import { timelineTitle } from './row/timelineTitle.ts';

/**
 * Adds the open moment to the list if the list doesn't contain it yet. The user may have opened an old moment by a
 * link.
 */
export function withOpenedMoment(moments: Moment[], opened?: Moment): Moment[] {
  if (!opened || moments.some(({ id }) => id === opened.id)) return moments;
  const next = moments.findIndex((moment) => momentDate(moment) < momentDate(opened));
  return moments.toSpliced(next < 0 ? moments.length : next, 0, opened);
}

/** Returns the moments whose title and summary together contain every word of the query. */
export function searchMoments(
  moments: Moment[],
  summaryTitles: Record<number, string>,
  query: string,
): Moment[] {
  if (!query.trim()) return moments;
  return moments.filter((moment) =>
    hasEveryWord([timelineTitle(moment, summaryTitles), moment.title, moment.summary], query),
  );
}

/** Whether the list has loaded all moments since that day. The newest moments load first. */
export function reachesBackTo(day: Date, moments: Moment[]): boolean {
  const oldest = moments.at(-1);
  return oldest !== undefined && momentDate(oldest) < day;
}

export const dayOf = (moment: Moment): string => dayKey(momentDate(moment));
