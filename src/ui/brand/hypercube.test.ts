/*
 * Checks the list of edges, the projection without rotation, and how many strokes each painted
 * layer contains.
 */
import { expect, test } from 'vitest';
import { cubeFrame } from './cubeFrame.ts';
import { hypercubeEdges, projectHypercube } from './hypercube.ts';

test('connects corners that differ in exactly one axis, with 32 edges', () => {
  // Each of the 16 corners has 4 neighbours, and each edge joins two corners: 16 * 4 / 2 = 32.
  expect(hypercubeEdges).toHaveLength(32);
  expect(hypercubeEdges[0]).toEqual({ a: 0, b: 1, kind: 'outer' });
  expect(hypercubeEdges.find(({ kind }) => kind === 'link')).toEqual({ a: 0, b: 8, kind: 'link' });
  expect(hypercubeEdges.filter(({ kind }) => kind === 'inner')).toHaveLength(12);
});

test.each([
  [0, -0.599, 0.599],
  [15, 2.962, 2.962],
])('projects corner %i to %f if nothing is rotated', (vertex, place, depth) => {
  // Corner 15 is 1 on each axis: 2.6 / 1.6 = 1.625 and 3.6 / (3.6 - 1.625) = 1.823, which multiply
  // to about 2.962.
  const point = projectHypercube({ xw: 0, yz: 0, xy: 0 })[vertex]!;
  expect(point.x).toBeCloseTo(place, 2);
  expect(point.y).toBeCloseTo(place, 2);
  expect(point.depth).toBeCloseTo(depth, 2);
});

test('draws every edge, corner and floating dot once', () => {
  // Each line or dot begins with one `M`, so the splits count them.
  const strokes = cubeFrame(23).map(({ data }) => data.split('M').length - 1);
  // The rotation decides how the links divide into far and near, so only their sum is fixed.
  expect(strokes[4]! + strokes[7]!).toBe(8);
  expect([0, 1, 2, 3, 5, 6].map((layer) => strokes[layer])).toEqual([8, 5, 12, 8, 12, 8]);
});
