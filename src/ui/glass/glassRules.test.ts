/*
 * Checks the distortion maps and the rules of the tab bar as plain calculations, without rendering
 * anything.
 */
import { expect, test } from 'vitest';
import { glassDisplacementMap, type GlassShape } from './displacementMap.ts';
import { litShare, pressScale, slotAt, tabAfterKey } from './tabBarRules.ts';

// Each row names a pixel of a 100 × 60 surface and its red, green and blue. No shift gives 127.5,
// stored as 128. At the left edge, a shift of -38.025 at a scale of 120 gives 255 * (0.5 + 0.317),
// so 208.
test.each<[GlassShape, string, number, number, number[]]>([
  ['panel', 'neutral in its middle', 50, 30, [128, 128, 0]],
  ['panel', 'pulled inwards at its left edge', 0, 30, [208, 128, 249]],
  ['panel', 'pulled up at its lower edge', 50, 59, [128, 47, 249]],
  ['capsule', 'straight at its sides', 0, 30, [128, 128, 0]],
  ['ellipse', 'untouched outside', 0, 0, [128, 128, 0]],
  ['lens', 'larger to the right of its middle', 75, 30, [99, 127, 0]],
])('a %s is %s', (shape, _place, column, row, expected) => {
  const { pixels } = glassDisplacementMap(100, 60, 20, shape);
  const at = 4 * (row * 100 + column);
  expect([...pixels.subarray(at, at + 4)]).toEqual([...expected, 255]);
});

test.each([
  ['ArrowLeft', 0, 2],
  ['ArrowRight', 2, 0],
  ['End', 0, 2],
  ['Home', 2, 0],
  ['Enter', 1, undefined],
])('moves with %s from tab %i of 3 to %s', (key, current, next) => {
  expect(tabAfterKey(key, current, 3)).toBe(next);
});

test('calculates the tab under the pointer, the height of a pressed lens and the colour of the tabs beside it', () => {
  // Without both insets, 300 pixels remain for 3 tabs, so 166 gives 150 / 300 * 3 - 0.5 = 1.
  const bar = { left: 10, width: 312 };
  expect([16, 66, 166, 999].map((x) => slotAt(x, bar, 3))).toEqual([0, 0, 1, 2]);
  expect(pressScale(64)).toBeCloseTo(1.526, 3);
  expect(pressScale(12)).toBe(1);
  expect([0, 0.65, 0.8, 2].map((distance) => litShare(distance, 0.3, 0.5))).toEqual([
    1,
    expect.closeTo(Math.SQRT1_2),
    expect.closeTo(0),
    0,
  ]);
});
