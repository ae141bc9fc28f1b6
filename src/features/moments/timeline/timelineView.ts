import { dayKey } from '#ui/calendar/dayKey.ts';
import type { Moment } from '#models/moments/moment.ts';
import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import { momentDate } from './groupMomentsByDay.ts';
import { timelineTitle } from './row/timelineTitle.ts';

/** A moment opened by a link may lie further back than the list was loaded. It still has its row. */
export function withOpenedMoment(moments: Moment[], opened?: Moment): Moment[] {
  if (!opened || moments.some(({ id }) => id === opened.id)) return moments;
  const next = moments.findIndex((moment) => momentDate(moment) < momentDate(opened));
  return moments.toSpliced(next < 0 ? moments.length : next, 0, opened);
}

/** The moments whose title and summary hold all that was typed, word by word. */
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

/** Whether a list that begins with the newest moments has been read as far back as that day. */
export function reachesBackTo(day: Date, moments: Moment[]): boolean {
  const oldest = moments.at(-1);
  return oldest !== undefined && momentDate(oldest) < day;
}

export const dayOf = (moment: Moment): string => dayKey(momentDate(moment));
