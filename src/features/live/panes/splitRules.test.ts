import { expect, test } from 'vitest';
import { clampFraction, fractionAt, gripFractionAt } from './splitRules.ts';

test('leaves both panes their smallest size', () => {
  expect(fractionAt(0, { start: 0, length: 600 }, 'columns')).toBeCloseTo(280 / 588);
  expect(fractionAt(900, { start: 0, length: 600 }, 'columns')).toBeCloseTo(308 / 588);
  expect(fractionAt(106, { start: 100, length: 1012 }, 'rows')).toBeCloseTo(0.144);
  expect(fractionAt(606, { start: 100, length: 1012 }, 'rows')).toBeCloseTo(0.5);
});

test.each([400, 12, 0])('stays in the middle of %i pixels, where there is no room', (length) => {
  expect(clampFraction(0.9, length, 'columns')).toBe(0.5);
});

test('keeps the grip on the divider', () => {
  expect(gripFractionAt(0, { start: 0, length: 440 })).toBeCloseTo(0.05);
  expect(gripFractionAt(220, { start: 0, length: 440 })).toBe(0.5);
  expect(gripFractionAt(0, { start: 0, length: 44 })).toBe(0.5);
});
