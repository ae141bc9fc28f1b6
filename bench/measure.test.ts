/*
 * Checks the wording of goals with a value that just meets each goal and one that misses it. A
 * `NaN` must miss.
 */
import { expect, test } from 'vitest';
import { meetsGoal } from './measure.ts';

test.each([
  ['49 ms', '50 ms', 'under 50 ms'],
  ['4.5 s', '4.6 s', 'at most 4.5 s'],
  ['0.9', '0.89', 'at least 0.9'],
  ['0', '1', '0'],
  ['5% / 9%', '6% / 9%', 'at most 5% / 0%'],
  ['3% / 2%', '4% / 2%', 'up to 1% more'],
  ['7.00', 'NaN ms', 'under 16.7'],
])('%s meets and %s misses the goal "%s"', (met, missed, goal) => {
  expect(meetsGoal({ value: met, goal })).toBe(true);
  expect(meetsGoal({ value: missed, goal })).toBe(false);
});
