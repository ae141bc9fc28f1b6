import { expect, test } from 'vitest';
import { advancing, collectAllPages, toCountedPage } from './pages.ts';

const repeating = async (token = 'first') => ({ items: [token], next_page_token: 'second' });

test('a list that repeats itself ends, or fails where the whole is wanted', async () => {
  expect(await collectAllPages(repeating)).toEqual(['first', 'second']);
  await expect(collectAllPages(advancing(repeating))).rejects.toThrow('did not advance');
});

test('a list that says that it is over is over, and one that goes on says where', () => {
  const pageAfter = (nextPageToken: string, hasMore: boolean) =>
    toCountedPage([], { nextPageToken, hasMore }).next_page_token;
  expect(pageAfter('the last one', false)).toBe('');
  expect(pageAfter('next', true)).toBe('next');
  expect(() => pageAfter('', true)).toThrow('next_page_token is required');
});
