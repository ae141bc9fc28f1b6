/*
 * Checks which return paths are kept after connecting, and when a connection counts as ending
 * soon.
 */
import { expect, test } from 'vitest';
import { connectorsSettingsPath, needsReauthorizeSoon, safeReturnPath } from './connection.ts';

// Browsers read a backslash in such a URL as a slash and drop tabs, so the fourth and fifth paths
// would lead to another host just as the third does.
test.each([
  ['/chat', '/chat'],
  ['/', '/'],
  ['//elsewhere.example', connectorsSettingsPath],
  [String.raw`/\elsewhere.example`, connectorsSettingsPath],
  ['/\t/elsewhere.example', connectorsSettingsPath],
  ['chat', connectorsSettingsPath],
  ['', connectorsSettingsPath],
])('resolves the return path %j to %s', (path, target) => {
  expect(safeReturnPath(path)).toBe(target);
});

const day = 24 * 60 * 60 * 1000;

test.each([
  ['active', 30, true],
  ['active', -1, true],
  ['active', 31, false],
  ['expired', 1, false],
] as const)(
  'decides whether a connection that is %s and ends in %i days should be renewed: %s',
  (status, days, is) => {
    // With `now` fixed at 0, the days count from the epoch. Exactly 30 days still counts as soon,
    // and so does a date that has passed.
    const reauthorize_by = new Date(days * day).toISOString();
    expect(needsReauthorizeSoon({ status, reauthorize_by }, 0)).toBe(is);
  },
);
