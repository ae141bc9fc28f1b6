import { expect, test } from 'vitest';
import { crowdFinder } from './crowdFinder.ts';

const points = new Map([
  ['top', { x: 50, y: 10 }],
  ['right', { x: 90, y: 50 }],
]);
const find = crowdFinder(points, new Set(points.keys()), [{ a: 'top', b: 'right', label: '' }]);
const top = { kind: 'person', id: 'top' };
const link = { kind: 'edge', key: 'right~top' };

test.each([
  ['on a person at the end of an edge', 51, 11, top],
  // In the middle, an edge is a quarter of its length further away from the centre than a straight line.
  ['on an edge', 75.6, 24.4, link],
  ['near a person', 40, 10, top],
  ['on an empty place', 50, 50, undefined],
])('finds the right person or edge with the pointer %s', (_, x, y, subject) => {
  expect(find({ x, y }, 0.5)).toEqual(subject);
});
