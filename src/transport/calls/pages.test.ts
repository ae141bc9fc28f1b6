/*
 * Checks when a page token ends a list and when it causes an error.
 */
import { expect, test } from 'vitest';
import { withCursorCheck, collectAllPages, toCountedPage } from './pages.ts';

/**
 * The next token is `second` every time, so the second page repeats the token it was read with.
 * That ends the plain collection after two pages.
 */
const repeating = async (token = 'first') => ({ items: [token], next_page_token: 'second' });

test('a repeated page token ends the list, or causes an error if the whole list is needed', async () => {
  expect(await collectAllPages(repeating)).toEqual(['first', 'second']);
  await expect(collectAllPages(withCursorCheck(repeating))).rejects.toThrow('did not advance');
});

test('uses the page token only if the service says that more pages follow', () => {
  const pageAfter = (nextPageToken: string, hasMore: boolean) =>
    toCountedPage([], { nextPageToken, hasMore }).next_page_token;
  expect(pageAfter('the last one', false)).toBe('');
  expect(pageAfter('next', true)).toBe('next');
  // An empty token counts as missing, so the list can't end early unnoticed.
  expect(() => pageAfter('', true)).toThrow('next_page_token is required');
});
