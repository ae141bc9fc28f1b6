import { expect, test } from 'vitest';
import { readCodeCooldown, startCodeCooldown } from './codeCooldown.ts';

test('the wait for another code outlives its sheet, and ends', () => {
  startCodeCooldown('bind-email', 60, 1000);
  expect(readCodeCooldown('bind-email', 21_500)).toBe(40);
  expect(readCodeCooldown('bind-phone', 21_500)).toBe(0);
  expect(readCodeCooldown('bind-email', 61_000)).toBe(0);
  expect(sessionStorage).toHaveLength(0);
});

test('a damaged record does not keep the user waiting', () => {
  sessionStorage.setItem('vorlane.code_send_cooldown.bind-email', 'soon');
  expect(readCodeCooldown('bind-email')).toBe(0);
});
