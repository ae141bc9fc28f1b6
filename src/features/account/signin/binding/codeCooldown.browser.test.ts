/*
 * Checks the stored cooldown with fixed times instead of the real clock.
 */
import { expect, test } from 'vitest';
import { readCodeCooldown, startCodeCooldown } from './codeCooldown.ts';

test('stores the wait for another code until it ends', () => {
  startCodeCooldown('bind-email', 60, 1000);
  // The wait ends at 1000 + 60,000 = 61,000, so 39.5 seconds remain, which round up to 40.
  expect(readCodeCooldown('bind-email', 21_500)).toBe(40);
  expect(readCodeCooldown('bind-phone', 21_500)).toBe(0);
  // Reading at the exact end also removes the record.
  expect(readCodeCooldown('bind-email', 61_000)).toBe(0);
  expect(sessionStorage).toHaveLength(0);
});

test('ignores a damaged record', () => {
  sessionStorage.setItem('vorlane.code_send_cooldown.bind-email', 'soon');
  expect(readCodeCooldown('bind-email')).toBe(0);
});
