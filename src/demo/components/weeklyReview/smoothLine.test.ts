/*
 * Checks the shortest axis, rounding up to a step, and whole days beyond 24 hours.
 */
import { expect, test } from 'vitest';
import { reviewAxisMax } from './smoothLine.ts';

test.each([
  [0, 1],
  [5.2, 6],
  [30, 48],
])('for a maximum of %f hours, the axis ends at %i', (hours, end) => {
  expect(reviewAxisMax(hours)).toBe(end);
});
