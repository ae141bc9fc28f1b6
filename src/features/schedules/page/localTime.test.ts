/*
 * Checks each row in both directions, clock time to instant and back. On the night of the New York
 * change, 01:30 and 03:30 are only one hour apart.
 */
import { expect, test } from 'vitest';
import { fromLocalTime, toLocalTime } from './localTime.ts';

test.each([
  ['Europe/Paris', '2026-07-01T09:00', '2026-07-01T07:00:00.000Z'],
  ['Asia/Kolkata', '2026-07-01T00:15', '2026-06-30T18:45:00.000Z'],
  // In the night in which the clocks are changed.
  ['America/New_York', '2026-03-08T01:30', '2026-03-08T06:30:00.000Z'],
  ['America/New_York', '2026-03-08T03:30', '2026-03-08T07:30:00.000Z'],
])('what clocks in %s show as %s is %s', (timeZone, local, instant) => {
  expect(fromLocalTime(local, undefined, timeZone)).toBe(instant);
  expect(toLocalTime(instant, timeZone)).toBe(local);
});
