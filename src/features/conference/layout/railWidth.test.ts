/*
 * Checks railWidth at the default ratio, in a container too narrow for both minimums, and with an
 * oversized ratio.
 */
import { expect, test } from 'vitest';
import { railWidth } from './railWidth.ts';

// In the last row, 1200 × 0.9 = 1080 is cut to 1200 − 360 = 840.
test.each([
  [700, undefined, { min: 280, max: 340, rail: 300 }],
  [500, undefined, { min: 250, max: 250, rail: 250 }],
  [1200, 0.9, { min: 280, max: 840, rail: 840 }],
])('divides %i pixels between the picture and the reading column', (width, ratio, expected) => {
  expect(railWidth(width, ratio)).toEqual(expected);
});
