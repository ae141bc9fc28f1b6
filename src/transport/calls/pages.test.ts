import { expect, test } from 'vitest';
import { advancing, collectAllPages } from './pages.ts';

const repeating = async (token = 'first') => ({ items: [token], next_page_token: 'second' });

test('a list that repeats itself ends, or fails where the whole is wanted', async () => {
  expect(await collectAllPages(repeating)).toEqual(['first', 'second']);
  await expect(collectAllPages(advancing(repeating))).rejects.toThrow('did not advance');
});
