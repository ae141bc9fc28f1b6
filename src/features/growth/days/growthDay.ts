import { currentLocale } from '#i18n/languages.ts';

/** Formats a day such as "2026-03-05" in the interface language. */
export const dayText = (key: string, options: Intl.DateTimeFormatOptions): string =>
  new Date(key).toLocaleDateString(currentLocale(), { ...options, timeZone: 'UTC' });

/** Formats a day with its weekday, for example "Thursday, March 5, 2026". */
export const fullDayText = (key: string): string => dayText(key, { dateStyle: 'full' });

/** The service counts the days of the growth program in this time zone. It has no daylight saving time. */
export const growthTimeZone = 'Asia/Shanghai';
const aheadMs = 8 * 60 * 60 * 1000;

/** Returns the day of the growth program at a given time, for example "2026-03-05". */
export const growthDayKey = (date: Date = new Date()): string =>
  new Date(date.getTime() + aheadMs).toISOString().slice(0, 10);
