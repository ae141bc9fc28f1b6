/*
 * Tests the stored list of recent links against the real `localStorage` of a browser, which is
 * emptied before each test. Covered are the order and limit of the list, damaged content, and
 * tokens that must not be stored.
 */
import { beforeEach, expect, test } from 'vitest';
import { addRecentShare, readRecentShares, type RecentShare } from './recentShares.ts';

const key = 'vorlane.recent_shares';
beforeEach(() => localStorage.clear());

const share = (place: number, more: Partial<RecentShare> = {}): RecentShare => ({
  token: `${place}`.padStart(24, 't'),
  title: `Moment ${place}`,
  typeLabel: 'Note',
  openedAt: place,
  ...more,
});

// The ninth link pushes out 1. Opening 4 again moves it to the top with its new title, and the
// other seven keep their order.
test('keeps the eight newest links, and moves a link to the top when it is opened again', () => {
  for (let index = 1; index <= 9; index += 1) addRecentShare(share(index));
  addRecentShare(share(4, { openedAt: 10, title: 'Renamed' }));
  expect(readRecentShares().map(({ title }) => title)).toEqual([
    'Renamed',
    ...[9, 8, 7, 6, 5, 3, 2].map((place) => `Moment ${place}`),
  ]);
});

test.each([
  ['no links from invalid JSON', 'no JSON', []],
  ['no links from an object', '{}', []],
  [
    'only the valid links of a list',
    JSON.stringify([
      share(1, { token: 'short' }),
      { ...share(2), openedAt: '2' },
      null,
      { ...share(3), secret: 'x' },
    ]),
    [share(3)],
  ],
])('reads %s', (_what, stored, expected) => {
  localStorage.setItem(key, stored);
  expect(readRecentShares()).toEqual(expected);
});

// This token has 24 characters like the valid ones, so its length can't be the reason for the
// rejection.
test('ignores a link whose token is invalid', () => {
  addRecentShare(share(1, { token: '../../settings/account/x' }));
  expect(readRecentShares()).toEqual([]);
});
