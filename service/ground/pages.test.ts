/*
 * Takes a first page of two from five entries, then uses its token again on lists that have since
 * shrunk or grown.
 */
import { expect, test } from 'vitest';
import { cursorPage } from './pages.ts';

test('a list that changes between two pages loses nothing', () => {
  const first = cursorPage(['a', 'b', 'c', 'd', 'e'], { limit: 2 });
  const { nextPageToken: pageToken } = first.pageInfo;
  expect(first.page).toEqual(['a', 'b']);
  expect(cursorPage(['b', 'c', 'd', 'e'], { pageToken, limit: 2 }).page).toEqual(['c', 'd']);
  expect(cursorPage(['c', 'd'], { pageToken }).page).toEqual(['c', 'd']);
  // Without a limit the usual 50 applies, so the rest fits.
  const last = cursorPage(['a', 'b', 'c', 'd', 'e', 'f'], { pageToken });
  expect(last).toEqual({
    page: ['c', 'd', 'e', 'f'],
    pageInfo: { hasMore: false, nextPageToken: '' },
  });
});
