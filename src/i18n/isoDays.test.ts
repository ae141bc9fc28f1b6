import { expect, test } from 'vitest';
import { daysAfter, mondayOf, weekdayOf } from './isoDays.ts';

test('days go on over the end of a month and a year, and know their week', () => {
  expect(daysAfter('2026-12-31', 1)).toBe('2027-01-01');
  expect(daysAfter('2026-03-01', -1)).toBe('2026-02-28');
  expect(weekdayOf('2026-03-01')).toBe(0);
  expect(mondayOf('2026-03-01')).toBe('2026-02-23');
  expect(mondayOf('2026-03-02')).toBe('2026-03-02');
});
