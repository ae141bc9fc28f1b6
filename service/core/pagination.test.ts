/*
 * Checks that a page token still leads to the next unread item when the list shrinks or grows
 * between two calls.
 */
import { expect, test } from 'vitest';
import { cursorPage, longPage } from './pagination.ts';

test('skips no item if the list changes between two pages', () => {
  const first = cursorPage(['a', 'b', 'c', 'd', 'e'], { limit: 2 });
  const { nextPageToken: pageToken } = first.pageInfo;
  expect(first.page).toEqual(['a', 'b']);
  // The token is "2-5": position 2 in a list of 5. One item is gone since, so this page starts at
  // 2 - 1 = 1.
  expect(cursorPage(['b', 'c', 'd', 'e'], { pageToken, limit: 2 }).page).toEqual(['c', 'd']);
  expect(cursorPage(['c', 'd'], { pageToken }).page).toEqual(['c', 'd']);
  const last = cursorPage(['a', 'b', 'c', 'd', 'e', 'f'], { pageToken });
  expect(last).toEqual({
    page: ['c', 'd', 'e', 'f'],
    pageInfo: { hasMore: false, nextPageToken: '' },
  });
});

test('fills each page of a long list, and skips no item if others were deleted', async () => {
  const small = (id: string) => (id === id.toLowerCase() ? id : undefined);
  const first = await longPage(['a', 'B', 'c', 'D', 'e', 'f', 'G'], small, { limit: 2 });
  expect(first.page).toEqual(['a', 'c']);
  // The first page stopped at "e", so the token is "4-7". With five ids left, reading resumes at 4
  // - 2 = 2, again "e".
  const { nextPageToken: pageToken } = first.pageInfo;
  const rest = { page: ['e', 'f'], pageInfo: { hasMore: false, nextPageToken: '' } };
  expect(
    await longPage(['a', 'B', 'c', 'D', 'e', 'f', 'G'], small, { pageToken, limit: 2 }),
  ).toEqual(rest);
  // Two items were deleted after the first page.
  expect((await longPage(['c', 'D', 'e', 'f', 'G'], small, { pageToken })).page).toContain('e');
});
