import { expect, test } from 'vitest';
import { createListReader } from './listReader.ts';
import { createOwnWrites } from './ownWrites.ts';

const writes = createOwnWrites<string>((name) => name);
const pageOf = (page: number) => Array.from({ length: 100 }, (_, at) => `${page}.${at}`);

test('leaves no gap if the list starts again while a page is loading', async () => {
  let held: readonly string[] = [];
  const answers: (() => void)[] = [];
  const reader = createListReader<string>({
    list: { writes, items: () => held, change: (items) => (held = items) },
    wanted: 0,
    readPage: (token = '0') =>
      new Promise((resolve) => {
        const next_page_token = String(Number(token) + 1);
        answers.push(() => resolve({ items: pageOf(Number(token)), next_page_token }));
      }),
    onProgress: () => {},
  });
  const answer = async () => {
    await expect.poll(() => answers).toHaveLength(1);
    answers.pop()!();
  };
  const begin = () => (held = reader.begin(pageOf(0), writes.see()));

  begin();
  const reading = reader.readMore();
  await answer();
  await expect.poll(() => answers).toHaveLength(1);
  begin();
  await answer();
  await reading;
  expect(held).toEqual(pageOf(0));

  const again = reader.read();
  await answer();
  await answer();
  await again;
  expect(held).toEqual([...pageOf(0), ...pageOf(1)]);
});

test('removes an item that was deleted after the service had generated the profile', async () => {
  let held: readonly string[] = [];
  const reader = createListReader<string>({
    list: { writes, items: () => held, change: (items) => (held = items) },
    wanted: Infinity,
    readPage: async () => ({ items: pageOf(0).slice(1), next_page_token: '' }),
    onProgress: () => {},
  });
  held = reader.begin(pageOf(0), writes.see());
  await reader.read();
  expect(held).toEqual(pageOf(0).slice(1));
});
