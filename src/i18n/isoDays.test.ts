/*
 * Checks day arithmetic across month and year ends, and that a Sunday belongs to the week begun
 * six days earlier.
 */
import { expect, test } from 'vitest';
import { daysAfter, mondayOf, weekdayOf } from './isoDays.ts';

test('adds days across months and years, and finds the weekday', () => {
  expect(daysAfter('2026-12-31', 1)).toBe('2027-01-01');
  expect(daysAfter('2026-03-01', -1)).toBe('2026-02-28');
  expect(weekdayOf('2026-03-01')).toBe(0);
  expect(mondayOf('2026-03-01')).toBe('2026-02-23');
  expect(mondayOf('2026-03-02')).toBe('2026-03-02');
});
