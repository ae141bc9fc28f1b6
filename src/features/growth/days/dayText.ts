import { currentLocale } from '#texts/languages.ts';

/** A day of the growth programme as the interface language writes it, wherever the device is. */
export const dayText = (key: string, options: Intl.DateTimeFormatOptions): string =>
  new Date(key).toLocaleDateString(currentLocale(), { ...options, timeZone: 'UTC' });

/** "Thursday, March 5, 2026" */
export const fullDayText = (key: string): string => dayText(key, { dateStyle: 'full' });
