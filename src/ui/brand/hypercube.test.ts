import { expect, test } from 'vitest';
import { cubeFrame } from './cubeFrame.ts';
import { hypercubeEdges, projectHypercube } from './hypercube.ts';

test('32 edges join the corners that differ in one axis', () => {
  expect(hypercubeEdges).toHaveLength(32);
  expect(hypercubeEdges[0]).toEqual({ a: 0, b: 1, kind: 'outer' });
  expect(hypercubeEdges.find(({ kind }) => kind === 'link')).toEqual({ a: 0, b: 8, kind: 'link' });
  expect(hypercubeEdges.filter(({ kind }) => kind === 'inner')).toHaveLength(12);
});

test.each([
  [0, -0.599, 0.599],
  [15, 2.962, 2.962],
])('unturned, corner %i lies at %f', (vertex, place, depth) => {
  const point = projectHypercube({ xw: 0, yz: 0, xy: 0 })[vertex]!;
  expect(point.x).toBeCloseTo(place, 2);
  expect(point.y).toBeCloseTo(place, 2);
  expect(point.depth).toBeCloseTo(depth, 2);
});

test('a frame draws every edge, corner and mote once', () => {
  const strokes = cubeFrame(23).map((data) => data.split('M').length - 1);
  expect(strokes[4]! + strokes[7]!).toBe(8);
  expect([0, 1, 2, 3, 5, 6].map((layer) => strokes[layer])).toEqual([8, 5, 12, 8, 12, 8]);
});
