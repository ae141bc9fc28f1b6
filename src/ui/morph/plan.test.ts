/*
 * Checks morph plans from end to end: icons are resampled, paired and aligned, and the blended
 * points are compared with the plan. The pairing functions are also tested directly, with small
 * cost matrices whose best assignment can be worked out by hand.
 */
import { expect, test } from 'vitest';
import { createMorphFrames, interpolateMorph } from './blend.ts';
import type { IconSource } from './icon.ts';
import { staticMorphPathData } from './iconCache.ts';
import { assignSubpathsBijective, assignSubpathsSurjective } from './pairing.ts';
import { buildMorph } from './plan.ts';
import { resampleIcon } from './resample.ts';

const morph = (from: IconSource, to: IconSource) =>
  buildMorph(resampleIcon(from), resampleIcon(to));

const circle: IconSource = [['circle', { cx: 12, cy: 12, r: 10 }]];
const tickedCircle: IconSource = [...circle, ['path', { d: 'M9 12l2 2 4-4' }]];
const cross = 'M2 2L8 8M8 2L2 8';

// The last column is the expected number of items, which is the larger of the two outline counts.
test.each<[string, IconSource, IconSource, number]>([
  ['one outline splits into two', circle, tickedCircle, 2],
  ['two outlines join into one', tickedCircle, circle, 2],
  ['a cross becomes a smaller cross beside it', cross, 'M12 2L15 5M15 2L12 5', 2],
  ['an open line becomes a closed one', 'M6 9l6 6 6-6', circle, 1],
])('morphs exactly from the first icon to the second: %s', (_case, from, to, items) => {
  const plan = morph(from, to);
  expect(plan.items).toHaveLength(items);
  const frames = createMorphFrames(plan);
  for (const [progress, end] of [
    [0, 'source'],
    [1, 'target'],
  ] as const) {
    interpolateMorph(plan, progress, frames);
    frames.forEach((frame, i) =>
      frame.forEach((value, j) => expect(value).toBeCloseTo(plan.items[i]![end][j]!, 9)),
    );
  }
});

// The second icon is the first with each point x,y moved to 20-y,x, which is a quarter turn, so
// both items get the angle pi/2.
test('rotates all parts of a rotated icon together, and the parts of a changed icon separately', () => {
  const turned = morph('M2 2V8H5M14 4V6H15', 'M18 2H12V5M16 14H14V15');
  expect(turned.items.map(({ theta }) => theta)).toEqual([
    expect.closeTo(Math.PI / 2),
    expect.closeTo(Math.PI / 2),
  ]);
  expect(turned.items.every(({ block }) => block)).toBe(true);
  expect(morph(circle, tickedCircle).items.some(({ block }) => block)).toBe(false);
});

test('finds the lowest total cost, but with more than eight outlines takes the cheapest pairs first', () => {
  const cost = [
    [1, 2],
    [2, 9],
  ];
  expect(assignSubpathsBijective(cost)).toEqual([1, 0]);
  // The first two rows keep the costs above. Taking the 1 first forces the 9, a total of 10, where
  // the exhaustive search finds 2 + 2 = 4.
  const nine = Array.from({ length: 9 }, (_, i) =>
    Array.from({ length: 9 }, (_unused, j) => cost[i]?.[j] ?? (i === j ? 0 : 99)),
  );
  expect(assignSubpathsBijective(nine)).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8]);
});

test.each([
  ['few outlines', 3],
  ['too many to try every way', 17],
])('gives every outline a partner with %s', (_case, rows) => {
  // Every row prefers column 0. Row 1 is the cheapest to move to column 1, at 1 extra instead of
  // 5, so both methods must pick it.
  const cost = Array.from({ length: rows }, (_, row) => [0, row === 1 ? 1 : 5]);
  const expected = cost.map((_, row) => (row === 1 ? 1 : 0));
  expect(assignSubpathsSurjective(cost)).toEqual(expected);
});

test('throws an error for an icon without outlines', () => {
  expect(() => morph('M0 0', circle)).toThrow('morphicons: icon has no subpaths');
});

test('returns the icons themselves at progress 0 and 1', () => {
  expect(staticMorphPathData(cross, circle, 0)).toBe(cross);
  expect(staticMorphPathData(cross, 'M1 1H2', 1)).toBe('M1 1H2');
  // Halfway between the heights 0 and 4 is 2, while the ends keep their x of 0 and 2.
  expect(staticMorphPathData('M0 0H2', 'M0 4H2', 0.5)).toMatch(/^M0 2L0\.03 2.*L2 2$/);
});
