/*
 * Checks the limits of the divider and its grip with sizes that are easy to work out by hand.
 */
import { expect, test } from 'vitest';
import { clampFraction, fractionAt, gripFractionAt } from './splitRules.ts';

test('keeps the minimum size of both panes', () => {
  expect(fractionAt(0, { start: 0, length: 600 }, 'columns')).toBeCloseTo(280 / 588);
  expect(fractionAt(900, { start: 0, length: 600 }, 'columns')).toBeCloseTo(308 / 588);
  // The divider takes 12 of the 1012 pixels, which leaves 1000. Position 106 gives (106 - 100 - 6)
  // / 1000 = 0, which is raised to 144 / 1000.
  expect(fractionAt(106, { start: 100, length: 1012 }, 'rows')).toBeCloseTo(0.144);
  expect(fractionAt(606, { start: 100, length: 1012 }, 'rows')).toBeCloseTo(0.5);
});

test.each([400, 12, 0])(
  'splits %i pixels in the middle, because both panes have less than their minimum size',
  (length) => {
    expect(clampFraction(0.9, length, 'columns')).toBe(0.5);
  },
);

test('keeps the whole grip on the divider', () => {
  expect(gripFractionAt(0, { start: 0, length: 440 })).toBeCloseTo(0.05);
  expect(gripFractionAt(220, { start: 0, length: 440 })).toBe(0.5);
  expect(gripFractionAt(0, { start: 0, length: 44 })).toBe(0.5);
});
