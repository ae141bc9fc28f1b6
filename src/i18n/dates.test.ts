/*
 * Checks the date formatters, relative times and day keys against fixed instants, so no result
 * depends on when the tests run. Most tests share one options object that holds a time zone and a
 * current time. The language is shared state that is reset to English before each test, so a test
 * of another language has to await its switch before it formats anything.
 */
import { setLanguage } from './languages.ts';
import { beforeEach, expect, test } from 'vitest';
import {
  formatDate,
  formatDateTime,
  formatDayHeading,
  formatDayTitle,
  formatMonthDay,
  formatShortDate,
  formatShortDateTime,
} from './dates.ts';
import { formatTimeOfDay } from './formatTimeOfDay.ts';
import { formatRelativeTime } from './formatRelativeTime.ts';
import { dateOfIsoDayKey, isoDayKey } from './isoDayKey.ts';

const options = { timeZone: 'Asia/Shanghai', now: '2026-07-01T00:00:00Z' };
/**
 * In Shanghai, eight hours ahead of UTC, these two instants are 23:05 on December 31 and 00:05 on
 * January 1, 2026. In UTC both are still in 2025, so a formatter that ignores the zone fails.
 */
const lastYear = '2025-12-31T15:05:00Z';
const newYear = '2025-12-31T16:05:00Z';

// Returns the promise, so that Vitest waits for the English texts before it starts the test.
beforeEach(() => setLanguage('en'));

test.each([
  { format: formatDate, before: 'Dec 31, 2025', after: 'Jan 1, 2026' },
  { format: formatShortDate, before: 'Dec 31, 2025', after: 'Jan 1' },
  { format: formatMonthDay, before: 'Dec 31', after: 'Jan 1' },
  { format: formatTimeOfDay, before: '23:05', after: '00:05' },
  { format: formatDateTime, before: 'Dec 31, 2025 23:05', after: 'Jan 1, 2026 00:05' },
  { format: formatShortDateTime, before: 'Dec 31, 2025 23:05', after: 'Jan 1 00:05' },
  { format: formatDayHeading, before: 'Wed, Dec 31, 2025', after: 'Thu, Jan 1' },
  { format: formatDayTitle, before: 'Wed, Dec 31, 2025', after: 'Thu, Jan 1' },
  { format: formatRelativeTime, before: 'Dec 31, 2025', after: 'Jan 1' },
])('$format.name uses the day and the year of the given time zone', ({ format, before, after }) => {
  expect(format(lastYear, options)).toBe(before);
  expect(format(newYear, options)).toBe(after);
  // Null matters here because `new Date(null)` is a valid date in 1970. `readDate` replaces it by
  // NaN first.
  for (const unreadable of [null, undefined, '', 'soon']) {
    expect(format(unreadable, options)).toBe('');
  }
});

test.each([
  { language: 'zh', day: '1月1日周四', lastDay: '2025年12月31日周三' },
  { language: 'ja', day: '1月1日(木)', lastDay: '2025年12月31日(水)' },
  { language: 'ko', day: '1월 1일 (목)', lastDay: '2025년 12월 31일 (수)' },
  { language: 'es', day: 'jue, 1 ene', lastDay: 'mié, 31 dic 2025' },
  { language: 'fr', day: 'jeu. 1 janv.', lastDay: 'mer. 31 déc. 2025' },
] as const)('writes dates as usual in $language', async ({ language, day, lastDay }) => {
  await setLanguage(language);
  expect(formatDayHeading(newYear, options)).toBe(day);
  expect(formatDayHeading(lastYear, options)).toBe(lastDay);
});

test('an unknown time zone falls back to that of the device', () => {
  expect(formatDateTime(newYear, { timeZone: 'Mars/Base' })).toBe(formatDateTime(newYear));
});

test('the current day is called "today"', async () => {
  await setLanguage('zh');
  // This is midnight of July 1 in Shanghai, where it is now 08:00 on the same day. In UTC the two
  // times fall on different days.
  expect(formatDayTitle('2026-06-30T16:00:00Z', options)).toBe('今天');
});

test.each([
  [0, 'now'],
  [-59, 'now'],
  [-3 * 60, '3 minutes ago'],
  [5 * 60, 'in 5 minutes'],
  [-3600, '1 hour ago'],
  [-7 * 24 * 3600, '7 days ago'],
  [-7 * 24 * 3600 - 1, 'Jun 24'],
])('a time %d seconds from now reads "%s"', (seconds, text) => {
  // Exactly seven days still read as words. One second more gives 07:59:59 on June 24 in Shanghai,
  // which is still June 23 in UTC.
  const time = Date.parse(options.now) + seconds * 1000;
  expect(formatRelativeTime(time, options)).toBe(text);
});

test('the key of a day depends on the time zone, and can be turned back into a date', () => {
  expect(isoDayKey(newYear, 'Asia/Shanghai')).toBe('2026-01-01');
  expect(isoDayKey(newYear, 'America/New_York')).toBe('2025-12-31');
  expect(isoDayKey('soon')).toBe('');
  expect(dateOfIsoDayKey('2024-02-29')).toEqual(new Date(2024, 1, 29));
  // The `Date` constructor rolls impossible days over, for example February 29, 2025 to March 1,
  // so the key made from the result differs from the input. "2025-2-7" is a real day, but it comes
  // back as "2025-02-07".
  for (const key of ['2025-02-29', '2025-13-01', '2025-2-7', '']) {
    expect(dateOfIsoDayKey(key)).toBeUndefined();
  }
});
