/*
 * Checks how the stops are rounded to whole numbers and which stop counts as nearest.
 */
import { expect, test } from 'vitest';
import { fiveStopValues, nearestStop } from './fiveStops.ts';

test.each([
  { scale: [1, 7], stops: [1, 2, 4, 6, 7] },
  { scale: [1, 5], stops: [1, 2, 3, 4, 5] },
  { scale: [2, 7], stops: [2, 3, 5, 6, 7] },
])('returns five stops for the scale $scale', ({ scale: [min, max], stops }) => {
  expect(fiveStopValues(min!, max!)).toEqual(stops);
});

test('prefers the middle stop if an answer is equally far from two', () => {
  const stops = fiveStopValues(1, 7);
  // The value 3 is one away from both 2 and 4, and gets index 2.
  expect([1, 2, 3, 4, 5, 6, 7].map((value) => nearestStop(stops, value))).toEqual([
    0, 1, 2, 2, 2, 3, 4,
  ]);
});
