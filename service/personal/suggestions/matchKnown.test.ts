/*
 * Checks in both directions that names match by whole words or without their form of address, but
 * not by mere prefixes.
 */
import { expect, test } from 'vitest';
import { mayBeSame } from './matchKnown.ts';

test.each([
  ['Anna', 'Anna Smith', true],
  ['Anna', 'Annabel', false],
  ['田中', '田中さん', true],
  ['田中様', '田中部長', true],
  ['田中', '田中太郎', false],
  ['김민수 씨', '김민수님', true],
  ['部長', '田中部長', false],
])('%s and %s may be one person: %s', (one, other, isSo) => {
  expect(mayBeSame(one, other)).toBe(isSo);
  expect(mayBeSame(other, one)).toBe(isSo);
});
