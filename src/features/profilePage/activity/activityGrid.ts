import { isoDayKey } from '#i18n/isoDayKey.ts';
import { daysAfter, mondayOf } from '#i18n/isoDays.ts';
import type { ActivityDayStats } from './records.ts';

/** A day in the heatmap. The current week also has days after today. */
export interface GridDay extends ActivityDayStats {
  isToday: boolean;
  isFuture: boolean;
}

export interface GridWeek {
  monday: string;
  /** The month, from 1 to 12. Set only if the week before belongs to another month. */
  month?: number;
  days: GridDay[];
}

export const mostWeeks = 52;

const cellWidth = 12.8;
export const cellGap = 4;

/** Returns how many weeks fit into a width in pixels. */
export const fittingWeeks = (width: number): number =>
  Math.max(1, Math.min(mostWeeks, Math.floor((width + cellGap) / (cellWidth + cellGap))));

const monthOf = (day: string) => Number(day.slice(5, 7));

/** Returns a column for each week. The current week is the last one. */
export function activityGrid(
  days: readonly ActivityDayStats[],
  weeks: number,
  today = isoDayKey(new Date()),
): GridWeek[] {
  const statsByDay = new Map(days.map((stats) => [stats.day, stats]));
  const thisMonday = mondayOf(today);
  const mondays = Array.from({ length: weeks }, (_, week) =>
    daysAfter(thisMonday, -7 * (weeks - 1 - week)),
  );
  const months = mondays.map(monthOf);

  return mondays.map((monday, week) => ({
    monday,
    month: months[week] === months[week - 1] ? undefined : months[week],
    days: Array.from({ length: 7 }, (_, weekday) => {
      const day = daysAfter(monday, weekday);
      const stats = statsByDay.get(day) ?? {
        day,
        moment_count: 0,
        recording_seconds: 0,
        intensity: 0,
      };
      return { ...stats, isToday: day === today, isFuture: day > today };
    }),
  }));
}
