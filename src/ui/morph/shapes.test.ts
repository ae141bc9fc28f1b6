/*
 * Checks how icons become cubic curves and then evenly spaced points, running the parser,
 * converter and serializer together. The tables compare the number of curves in each outline and
 * the coordinates at chosen samples, and the remaining cases cover arc scaling and rejected input.
 */
import { expect, test } from 'vitest';
import type { IconNodes, IconSource } from './icon.ts';
import { resampleIcon } from './resample.ts';
import { serializeCubics } from './serialize.ts';
import { iconToSubpaths } from './shapes.ts';

/**
 * An outline stores its start point once and then six numbers per curve, so 26 numbers give (26 -
 * 2) / 6 = 4 curves.
 */
const segmentCounts = (icon: IconSource) =>
  iconToSubpaths(icon).map(({ pts }) => (pts.length - 2) / 6);

test.each<[string, IconSource, number[]]>([
  ['a quarter circle is one curve', 'M10 0A10 10 0 0 1 0 10', [1]],
  ['a half circle is two curves', 'M-5 0A5 5 0 0 1 5 0', [2]],
  ['an arc without a radius is a line', 'M0 0A0 5 0 0 1 5 0', [1]],
  ['an arc that ends where it starts is left out', 'M1 1A5 5 0 0 1 1 1', []],
  ['a sharp rectangle has four sides', [['rect', { width: 4, height: 4 }]], [4]],
  [
    'a rounded rectangle has four sides and four corners',
    [['rect', { width: 9, height: 9, ry: 1 }]],
    [8],
  ],
  [
    'a rectangle whose radius is more than half its width has no top and bottom side',
    [['rect', { width: 4, height: 9, rx: 7, ry: 1 }]],
    [6],
  ],
  [
    'shapes with a size of 0 are left out',
    [
      ['circle', { cx: 3, cy: 3 }],
      ['line', { x1: 2, x2: 2 }],
      ['polyline', { points: '4 4' }],
      ['path', {}],
      ['polygon', { points: '0,0 4,0 4,4' }],
    ],
    [3],
  ],
])('%s', (_case, icon, counts) => {
  expect(segmentCounts(icon)).toEqual(counts);
});

// The end points are 10 apart, so the radius grows from 1 to 5, and the first handle is about
// 0.5523 * 5 = 2.7614 long.
test('enlarges an arc that is too small to reach its end points', () => {
  const [arc] = iconToSubpaths('M0 0A1 1 0 0 1 10 0');
  expect(serializeCubics([arc!])).toMatch(/^M0 0C0 -2\.7614 .* 10 0$/);
});

test.each<[IconNodes, string]>([
  [[['polyline', { points: '0,0 1,x' }]], 'morphicons: invalid points: "0,0 1,x"'],
  [[['text', {}]], 'morphicons: unsupported tag <text>'],
])('throws an error for %j', (icon, message) => {
  expect(() => iconToSubpaths(icon)).toThrow(message);
});

test.each<[string, IconSource, Record<number, [number, number]>]>([
  [
    'a square keeps its corners',
    'M0 0H8V8H0Z',
    { 0: [0, 0], 8: [4, 0], 16: [8, 0], 32: [8, 8], 48: [0, 8] },
  ],
  [
    'a circle starts at its rightmost point',
    [['circle', { cx: 5, cy: 5, r: 2 }]],
    { 0: [7, 5], 16: [5, 7] },
  ],
  ['an open line ends at its last point', 'M0 0H6V3', { 0: [0, 0], 42: [6, 0], 63: [6, 3] }],
])('converts an icon to 64 points: %s', (_case, icon, points) => {
  const [samples] = resampleIcon(icon);
  for (const [at, [x, y]] of Object.entries(points)) {
    expect(samples!.pts[2 * Number(at)]).toBeCloseTo(x, 6);
    expect(samples!.pts[2 * Number(at) + 1]).toBeCloseTo(y, 6);
  }
});

// An open outline reserves one point for its end, so only 63 are left for 70 runs, each of which
// needs at least one.
test('throws an error if an icon has more corners than points', () => {
  const zigzag = `M0 0${Array.from({ length: 70 }, (_, i) => `L${i + 1} ${(i + 1) % 2}`).join('')}`;
  expect(() => resampleIcon(zigzag)).toThrow('morphicons: N=64 too small (70 runs)');
});
