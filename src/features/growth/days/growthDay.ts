import { currentLocale } from '#i18n/languages.ts';

/** A day of the growth programme as the interface language writes it, wherever the device is. */
export const dayText = (key: string, options: Intl.DateTimeFormatOptions): string =>
  new Date(key).toLocaleDateString(currentLocale(), { ...options, timeZone: 'UTC' });

/** "Thursday, March 5, 2026" */
export const fullDayText = (key: string): string => dayText(key, { dateStyle: 'full' });

/** The programme counts its days there, eight hours ahead all year. */
export const growthTimeZone = 'Asia/Shanghai';
const aheadMs = 8 * 60 * 60 * 1000;

/** The day of the growth programme at that time, as "2026-03-05". */
export const growthDayKey = (date: Date = new Date()): string =>
  new Date(date.getTime() + aheadMs).toISOString().slice(0, 10);
