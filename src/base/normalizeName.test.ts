/*
 * Checks that outer spaces go, a joined emoji stays whole, and names of only invisible characters
 * become empty.
 */
import { expect, test } from 'vitest';
import { normalizeName } from './normalizeName.ts';

test.each([
  [' Harbour fair ', 'Harbour fair'],
  ['👩‍🔧', '👩‍🔧'],
  ['\u200b \u2060\ufeff', ''],
  ['\u3164\u2800', ''],
])('the name %j becomes %j', (typed, name) => expect(normalizeName(typed)).toBe(name));
