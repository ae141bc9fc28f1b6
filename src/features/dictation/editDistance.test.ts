/*
 * Checks `editDistance` with an empty text, with replaced, added and removed characters, and with
 * an emoji.
 */
import { expect, test } from 'vitest';
import { editDistance } from './editDistance.ts';

test.each([
  ['', 'abc', 3],
  ['Hello world.', 'hello world', 2],
  ['kitten', 'sitting', 3],
  ['same 😀', 'same 😀', 0],
])('turning "%s" into "%s" takes %i changes', (from, to, distance) => {
  expect(editDistance(from, to)).toBe(distance);
});
