/*
 * Checks that version parts are compared as numbers, so 1.10 is newer than 1.9, and that malformed
 * text on either side gives false.
 */
import { expect, test } from 'vitest';
import { isNewerVersion } from './version.ts';

test.each([
  ['1.0.1654', '1.0.1653', true],
  ['1.0.1653.0', '1.0.1653', false],
  ['1.10', '1.9', true],
  ['1.9', '1.10', false],
  ['2', '1.9.9', true],
  ['1.1.0-rc', '1.0', false],
  ['', '1.0', false],
  ['1..1', '1.0', false],
  ['1.1', 'unknown', false],
])('version %s is newer than %s: %s', (candidate, current, newer) => {
  expect(isNewerVersion(candidate, current)).toBe(newer);
});
