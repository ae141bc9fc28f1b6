/*
 * Checks that only a path inside the application survives as the target of a sign-in, and that the
 * other inputs fall back to the home page.
 */
import { expect, test } from 'vitest';
import { readReturnTo } from './returnPath.ts';

test.each([
  ['/moments/7?tab=summary#top', '/moments/7?tab=summary#top'],
  ['//evil.example', '/'],
  ['/\\evil.example', '/'],
  ['/\t/evil.example', '/'],
  ['https://evil.example/', '/'],
  ['moments/7', '/'],
  [7, '/'],
])('with %j as the requested path, a sign-in leads to %s', (returnTo, path) => {
  expect(readReturnTo({ returnTo })).toBe(path);
});

test('without a navigation state, a sign-in leads to the home page', () => {
  expect(readReturnTo(null)).toBe('/');
});
