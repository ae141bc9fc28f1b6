import { expect, test } from 'vitest';
import { cursorPage, longPage } from './pagination.ts';

test('a list that changes between two pages loses nothing', () => {
  const first = cursorPage(['a', 'b', 'c', 'd', 'e'], { limit: 2 });
  const { nextPageToken: pageToken } = first.pageInfo;
  expect(first.page).toEqual(['a', 'b']);
  expect(cursorPage(['b', 'c', 'd', 'e'], { pageToken, limit: 2 }).page).toEqual(['c', 'd']);
  expect(cursorPage(['c', 'd'], { pageToken }).page).toEqual(['c', 'd']);
  const last = cursorPage(['a', 'b', 'c', 'd', 'e', 'f'], { pageToken });
  expect(last).toEqual({
    page: ['c', 'd', 'e', 'f'],
    pageInfo: { hasMore: false, nextPageToken: '' },
  });
});

test('the pages of a long list are full, end with the last item that belongs to it, and lose nothing that stays', async () => {
  const small = (id: string) => (id === id.toLowerCase() ? id : undefined);
  const first = await longPage(['a', 'B', 'c', 'D', 'e', 'f', 'G'], small, { limit: 2 });
  expect(first.page).toEqual(['a', 'c']);
  const { nextPageToken: pageToken } = first.pageInfo;
  const rest = { page: ['e', 'f'], pageInfo: { hasMore: false, nextPageToken: '' } };
  expect(
    await longPage(['a', 'B', 'c', 'D', 'e', 'f', 'G'], small, { pageToken, limit: 2 }),
  ).toEqual(rest);
  // Two have gone meanwhile.
  expect((await longPage(['c', 'D', 'e', 'f', 'G'], small, { pageToken })).page).toContain('e');
});
