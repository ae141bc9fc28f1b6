import { formatDate, formatMonthDay } from '#i18n/dates.ts';
import { currentLocale } from '#i18n/languages.ts';
import { monthTitle } from '#ui/calendar/monthGrid.ts';

export type CalendarViewName = 'day' | 'week' | 'month-grid';

export const daysLater = (date: Date, days: number): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** Returns the same day of another month, or the last day if that month is shorter. */
function monthsLater(date: Date, months: number): Date {
  const lastDay = new Date(date.getFullYear(), date.getMonth() + months + 1, 0);
  lastDay.setDate(Math.min(date.getDate(), lastDay.getDate()));
  return lastDay;
}

/**
 * Returns the date after a step forwards (1) or backwards (-1). A step is a day, a week or a month, depending on the
 * view.
 */
export function stepFrom(date: Date, view: CalendarViewName, step: 1 | -1): Date {
  if (view === 'month-grid') return monthsLater(date, step);
  return daysLater(date, view === 'week' ? 7 * step : step);
}

export const mondayOf = (date: Date): Date => daysLater(date, -((date.getDay() + 6) % 7));

/** Returns the heading for the days that the calendar shows. */
export function formatCalendarHeading(
  date: Date,
  view: CalendarViewName,
  now = new Date(),
): string {
  if (view === 'month-grid') return monthTitle(date);
  if (view === 'day')
    return date.toLocaleDateString(currentLocale(), {
      day: 'numeric',
      month: 'long',
      year: 'numeric',
    });
  const first = mondayOf(date);
  const last = daysLater(first, 6);
  const year = first.getFullYear();
  const showsYear = year !== last.getFullYear() || year !== now.getFullYear();
  const format = showsYear ? formatDate : formatMonthDay;
  return `${format(first)} – ${format(last)}`;
}
