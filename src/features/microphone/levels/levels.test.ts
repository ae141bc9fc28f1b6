/*
 * Pins down how levels are spread over a fixed number of bars, in the two-sided meter and in the
 * plain row.
 */
import { expect, test } from 'vitest';
import { meterBars, newestLevels } from './levels.ts';

const kindsOf = (levels: number[], bars: number) =>
  meterBars(levels, bars)
    .map(({ kind }) => kind[0])
    .join('');

test.each([
  [3, 10, 'bbrrrfffff'],
  [9, 10, 'rrrrrfffff'],
  [2, 7, 'brrffff'],
  [0, 6, 'ffffff'],
])(
  'shows which bars are recorded, blank and future for %i levels and %i bars',
  (levels, bars, kinds) => {
    expect(kindsOf(Array(levels).fill(1), bars)).toBe(kinds);
  },
);

test('shows the newest level in the middle of a meter, and at the end of a row', () => {
  // With 4 bars the middle is 2, so the left bars take indexes 1 and 2.
  expect(meterBars([0.1, 0.2, 0.3], 4).map(({ level }) => level)).toEqual([0.2, 0.3, 0, 0]);
  expect(newestLevels([0.1, 0.2, 0.3], 2)).toEqual([0.2, 0.3]);
  expect(newestLevels([1.4, -1, Number.NaN], 5)).toEqual([0, 0, 1, 0, 0]);
});
