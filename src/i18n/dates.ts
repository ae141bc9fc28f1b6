import { type DateOptions, type DateValue, readDate } from './dateValue.ts';
import { formatTimeOfDay } from './formatTimeOfDay.ts';
import { isoDayKey } from './isoDayKey.ts';
import { t } from './texts.ts';
import { userOffsetAt, zoneOf } from './userOffsetAt.ts';
import { wallClockParts } from './wallClockParts.ts';

/** An optional part of a date. Month and day are always shown. */
export type DateField = 'year' | 'weekday';

const listed = (words: string, index: number): string => words.split(' ')[index]!;

/**
 * Returns a date in the language of the interface. It is built from the translated texts, because the first `Intl`
 * format of a page takes 15 ms.
 */
export function dateText(value: DateValue, fields: DateField[], timeZone?: string): string {
  const parts = wallClockParts(value, timeZone);
  if (!parts) return '';
  const { year, month, day } = parts;
  const key = fields.includes('year') ? 'datetime.date' : 'datetime.monthDay';
  const date = t(key, { year, day, month: listed(t('datetime.months'), month - 1) });
  if (!fields.includes('weekday')) return date;
  const weekday = new Date(year, month - 1, day).getDay();
  return t('datetime.withWeekday', { date, weekday: listed(t('datetime.weekdays'), weekday) });
}

const yearOf = (value: DateValue, timeZone?: string) => wallClockParts(value, timeZone)?.year;

/** Adds the year unless it is the current one. */
const otherYear = (value: DateValue, { timeZone, now = Date.now() }: DateOptions): DateField[] =>
  yearOf(value, timeZone) === yearOf(now, timeZone) ? [] : ['year'];

const joined = (date: string, time: string) => (date ? `${date} ${time}` : '');

/** For example "Mar 5, 2026". */
export const formatDate = (value: DateValue, { timeZone }: DateOptions = {}): string =>
  dateText(value, ['year'], timeZone);

/** For example "Mar 5". The year is added unless it is the current one. */
export const formatShortDate = (value: DateValue, options: DateOptions = {}): string =>
  dateText(value, otherYear(value, options), options.timeZone);

/** For example "Mar 5". Never shows the year. */
export const formatMonthDay = (value: DateValue, { timeZone }: DateOptions = {}): string =>
  dateText(value, [], timeZone);

/** For example "Mar 5, 2026 09:05". */
export const formatDateTime = (value: DateValue, options?: DateOptions): string =>
  joined(formatDate(value, options), formatTimeOfDay(value, options));

/** For example "Mar 5, 2026 09:05 (UTC+01:00)". The offset helps readers in other time zones. */
export function formatDateTimeHere(value: DateValue): string {
  const instant = readDate(value);
  return instant ? `${formatDateTime(instant)} (${zoneOf(userOffsetAt(instant))})` : '';
}

/** For example "Mar 5 09:05". The year is added unless it is the current one. */
export const formatShortDateTime = (value: DateValue, options?: DateOptions): string =>
  joined(formatShortDate(value, options), formatTimeOfDay(value, options));

/** For example "Thu, Mar 5". The year is added unless it is the current one. */
export const formatDayHeading = (value: DateValue, options: DateOptions = {}): string =>
  dateText(value, ['weekday', ...otherYear(value, options)], options.timeZone);

/** Returns "Today" for the current day, and the day's heading for all others. */
export function formatDayTitle(value: DateValue, options: DateOptions = {}): string {
  const { timeZone, now = Date.now() } = options;
  const day = isoDayKey(value, timeZone);
  return day && day === isoDayKey(now, timeZone)
    ? t('datetime.today')
    : formatDayHeading(value, options);
}
