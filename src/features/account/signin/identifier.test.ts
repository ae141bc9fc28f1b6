/*
 * Checks that spaces, dashes, full-width characters and direction marks don't hide a phone number.
 */
import { expect, test } from 'vitest';
import { onlyDigits, phoneDigits } from './identifier.ts';

test.each([
  '138 0013 8000',
  '+86 138-0013-8000',
  '＋８６１３８００１３８０００',
  '\u202d+86 138 0013 8000\u202c',
])('finds the phone number in %j', (pasted) =>
  expect(onlyDigits(pasted, phoneDigits)).toBe('13800138000'),
);
