/*
 * Checks sizes, durations and timestamps at the values where their form changes. The language and
 * the `TZ` variable are shared state, so tests that change them also set them back or choose them
 * anew.
 */
import { setLanguage } from './languages.ts';
import { afterEach, expect, test, vi } from 'vitest';
import { formatBytes, formatBytesCompact } from './formatBytes.ts';
import { formatClock } from './formatClock.ts';
import { formatZonedTimestamp } from './formatZonedTimestamp.ts';

afterEach(() => vi.unstubAllEnvs());

test.each([
  [NaN, '0 B'],
  [-1, '0 B'],
  [0.4, '0 B'],
  [0.5, '1 B'],
  [1023, '1023 B'],
  [1024, '1.0 KB', '1 KB'],
  [1536, '1.5 KB'],
  [150 * 1024 ** 2, '150 MB'],
  [5 * 1024 ** 5, '5120 TB'],
])('%d bytes read "%s"', (bytes, text, compact = text) => {
  // From 100 on, a value has no decimals. TB is the largest unit, so 5 * 1024 ** 5 bytes stay 5120
  // TB.
  expect(formatBytes(bytes)).toBe(text);
  expect(formatBytesCompact(bytes)).toBe(compact);
});

test('French uses octets', async () => {
  await setLanguage('fr');
  expect([0, 1536, 3 * 1024 ** 2].map(formatBytes)).toEqual(['0 o', '1,5 Ko', '3,0 Mo']);
  await setLanguage('en');
});

test.each([
  [59.9, '0:59'],
  [3599, '59:59'],
  [3725, '1:02:05', '62:05'],
  [36000, '10:00:00', '600:00'],
  [-5, '0:00'],
  [Infinity, '0:00'],
])('%d seconds read "%s" on a clock', (seconds, text, inMinutes = text) => {
  expect(formatClock(seconds)).toBe(text);
  // 3725 seconds are 62 minutes and 5 seconds, so without hours the minutes run past 59.
  expect(formatClock(seconds, { hours: false })).toBe(inMinutes);
});

test.each([
  ['Europe/Paris', '2026-03-05T09:30:00+08:00', 'Thu, Mar 5 09:30 (UTC+08:00)'],
  ['Asia/Shanghai', '2026-03-05T09:30:00.125+08:00', 'Thu, Mar 5 09:30'],
  ['Europe/Paris', '2025-12-31T23:05Z', 'Wed, Dec 31, 2025 23:05 (UTC)'],
  ['Europe/Paris', '2026-07-05T09:30:00+02:00', 'Sun, Jul 5 09:30'],
  ['America/St_Johns', '2026-01-05T09:30:00-03:30', 'Mon, Jan 5 09:30'],
  ['Europe/Paris', '2026-03-05T09:30:00', undefined],
  ['Europe/Paris', '2026-03-05T09:30:00z', undefined],
  ['Europe/Paris', '2026-03-05', undefined],
  ['Europe/Paris', '2026-13-05T09:30Z', undefined],
])('in %s the timestamp %s reads "%s"', async (zone, timestamp, text) => {
  await setLanguage('en');
  vi.stubEnv('TZ', zone);
  // With a current time in 2026, only the 2025 timestamp shows its year. Paris is at +02:00 in
  // July, so that offset is left out. Month 13 fits the pattern but isn't a readable date.
  expect(formatZonedTimestamp(timestamp, '2026-02-01T00:00:00Z')).toBe(text);
});
