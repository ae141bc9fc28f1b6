import { currentLocale } from '#i18n/languages.ts';

interface WeekInfo {
  firstDay: number;
}

/** Returns the first day of the week in a locale, where 0 is Sunday. */
function firstWeekday(locale: string): number {
  try {
    const info = new Intl.Locale(locale) as { getWeekInfo?(): WeekInfo; weekInfo?: WeekInfo };
    return (info.getWeekInfo?.() ?? info.weekInfo!).firstDay % 7;
  } catch {
    return 1;
  }
}

/** Returns the short names of the weekdays, in the order of the calendar's columns. */
export function weekdayNames(locale: string): string[] {
  const { format } = new Intl.DateTimeFormat(locale, { weekday: 'narrow' });
  // 7 January 2024 was a Sunday.
  return Array.from({ length: 7 }, (_, column) =>
    format(new Date(2024, 0, 7 + firstWeekday(locale) + column)),
  );
}

/** Returns the days of a month, and the column of its first day. */
export function monthGrid(month: Date, locale: string): { days: Date[]; firstColumn: number } {
  const [year, index] = [month.getFullYear(), month.getMonth()];
  const length = new Date(year, index + 1, 0).getDate();
  const days = Array.from({ length }, (_, day) => new Date(year, index, day + 1));
  return { days, firstColumn: (days[0]!.getDay() - firstWeekday(locale) + 7) % 7 };
}

export const monthTitle = (month: Date): string =>
  month.toLocaleDateString(currentLocale(), { year: 'numeric', month: 'long' });
