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
  ['on a person, whom a line reaches too', 51, 11, top],
  // Midway the line is bent a quarter of its length away from the centre.
  ['on a line', 75.6, 24.4, link],
  ['beside a person', 40, 10, top],
  ['on nothing', 50, 50, undefined],
])('finds what the pointer means %s', (_, x, y, subject) => {
  expect(find({ x, y }, 0.5)).toEqual(subject);
});
