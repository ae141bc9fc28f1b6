/*
 * Measures the signed distance from now to a time and words it in the largest unit that fits, in
 * the current language.
 */
import { formatShortDate } from './dates.ts';
import { readDate, type DateOptions, type DateValue } from './dateValue.ts';
import { currentLocale } from './languages.ts';

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;

/** For example "3 minutes ago". Returns the date if it is more than a week away. */
export function formatRelativeTime(value: DateValue, options: DateOptions = {}): string {
  const date = readDate(value);
  const now = readDate(options.now ?? Date.now());
  if (!date || !now) return '';
  const distance = date.getTime() - now.getTime();
  const length = Math.abs(distance);
  // Truncation drops the begun unit in both directions: 119 seconds ago is one minute ago.
  const inWords = (unit: 'minute' | 'hour' | 'day', size: number) =>
    new Intl.RelativeTimeFormat(currentLocale()).format(Math.trunc(distance / size), unit);

  if (length > 7 * day) return formatShortDate(date, options);
  if (length >= day) return inWords('day', day);
  if (length >= hour) return inWords('hour', hour);
  if (length >= minute) return inWords('minute', minute);
  // With `numeric: 'auto'`, zero seconds read "now" instead of "in 0 seconds".
  return new Intl.RelativeTimeFormat(currentLocale(), { numeric: 'auto' }).format(0, 'second');
}
