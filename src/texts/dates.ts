import { currentLanguage } from './languages.ts';
import { SUPPORTED_LANGUAGES } from './supportedLanguages.ts';
import { t } from './texts.ts';
import type { DateOptions, DateValue } from './dateValue.ts';
import { isoDayKey } from './isoDayKey.ts';
import { twoDigits } from './twoDigits.ts';
import { wallClockParts } from './wallClockParts.ts';

export type DateField = 'year' | 'month' | 'day' | 'weekday';

/** Lists ask for dates row by row, and a format takes far longer to make than to use. */
const formats = new Map<string, Intl.DateTimeFormat>();

function formatOf(fields: DateField[]): Intl.DateTimeFormat {
  const { locale, monthStyle } = SUPPORTED_LANGUAGES[currentLanguage()];
  const key = `${locale} ${fields}`;
  const known = formats.get(key);
  if (known) return known;
  const styles = { year: 'numeric', month: monthStyle, day: 'numeric', weekday: 'short' };
  const shown = Object.fromEntries(fields.map((field) => [field, styles[field]]));
  const format = new Intl.DateTimeFormat(locale, { ...shown, timeZone: 'UTC' });
  formats.set(key, format);
  return format;
}

/** The given fields of a date, in the order and the month style of the interface language. */
export function dateText(value: DateValue, fields: DateField[], timeZone?: string): string {
  const parts = wallClockParts(value, timeZone);
  if (!parts) return '';
  // The same day in UTC, so that one format serves every zone.
  return formatOf(fields).format(Date.UTC(parts.year, parts.month - 1, parts.day));
}

const yearOf = (value: DateValue, timeZone?: string) => wallClockParts(value, timeZone)?.year;

/** The year, where it is not the one that everybody thinks of. */
const otherYear = (value: DateValue, { timeZone, now = Date.now() }: DateOptions): DateField[] =>
  yearOf(value, timeZone) === yearOf(now, timeZone) ? [] : ['year'];

const joined = (date: string, time: string) => (date ? `${date} ${time}` : '');

/** "Mar 5, 2026" */
export const formatDate = (value: DateValue, { timeZone }: DateOptions = {}): string =>
  dateText(value, ['year', 'month', 'day'], timeZone);

/** "Mar 5", with the year only when it is not the current one. */
export const formatShortDate = (value: DateValue, options: DateOptions = {}): string =>
  dateText(value, [...otherYear(value, options), 'month', 'day'], options.timeZone);

/** "Mar 5", whatever the year. */
export const formatMonthDay = (value: DateValue, { timeZone }: DateOptions = {}): string =>
  dateText(value, ['month', 'day'], timeZone);

/** "09:05" */
export function formatTimeOfDay(value: DateValue, { timeZone }: DateOptions = {}): string {
  const parts = wallClockParts(value, timeZone);
  return parts ? `${twoDigits(parts.hour)}:${twoDigits(parts.minute)}` : '';
}

/** "Mar 5, 2026 09:05" */
export const formatDateTime = (value: DateValue, options?: DateOptions): string =>
  joined(formatDate(value, options), formatTimeOfDay(value, options));

/** "Mar 5 09:05", with the year only when it is not the current one. */
export const formatShortDateTime = (value: DateValue, options?: DateOptions): string =>
  joined(formatShortDate(value, options), formatTimeOfDay(value, options));

/** "Thu, Mar 5", with the year only when it is not the current one. */
export const formatDayHeading = (value: DateValue, options: DateOptions = {}): string =>
  dateText(value, ['weekday', ...otherYear(value, options), 'month', 'day'], options.timeZone);

/** "Today", else the heading of the day. */
export function formatDayTitle(value: DateValue, options: DateOptions = {}): string {
  const { timeZone, now = Date.now() } = options;
  const day = isoDayKey(value, timeZone);
  return day && day === isoDayKey(now, timeZone)
    ? t('datetime.today')
    : formatDayHeading(value, options);
}
