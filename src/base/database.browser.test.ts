/*
 * Exercises `createDatabase` on the browser's own IndexedDB: commits and rollbacks, a page that
 * closes during a write, and connections that block or outdate one another. Each test gets a
 * random database name, so no records carry over. A shelf connects only at its first read or
 * write, which is why the test with an older page writes a record before it opens the newer
 * version.
 */
import type { DBSchema } from 'idb';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createDatabase } from './database.ts';

interface Shelf extends DBSchema {
  books: { key: number; value: { id: number; title: string } };
  loans: { key: number; value: { id: number } };
}

const openShelf = (name: string, version = 1) =>
  createDatabase<Shelf>({
    name,
    version,
    // A new database at version 2 gets both stores, while one that comes from version 1 gets only
    // `loans`.
    upgrade(database, from) {
      if (from < 1) database.createObjectStore('books', { keyPath: 'id' });
      if (from < 2 && version >= 2) database.createObjectStore('loans', { keyPath: 'id' });
    },
  });

let name: string;
let shelf: ReturnType<typeof openShelf>;
beforeEach(() => {
  name = `shelf-${Math.random()}`;
  shelf = openShelf(name);
});

const titles = async () =>
  (await shelf.read(['books'], (stores) => stores.objectStore('books').getAll())).map(
    ({ title }) => title,
  );

const pause = () => new Promise((resolve) => setTimeout(resolve, 20));

test('written records can be read once `write` resolves', async () => {
  await shelf.write(['books'], (stores) =>
    stores.objectStore('books').put({ id: 1, title: 'one' }),
  );
  expect(await titles()).toEqual(['one']);
});

// The second row waits 20 ms on a timer. An idle transaction would commit the first record in that
// time, but `write` keeps it busy. In the third row, the duplicate key 1 makes the browser abort
// the transaction itself.
test.each([
  ['the work fails', () => Promise.reject(new Error('no more room'))],
  ['the work fails late', () => pause().then(() => Promise.reject(new Error('too slow')))],
  ['a request fails', (books: { add(book: object): Promise<unknown> }) => books.add({ id: 1 })],
])('writes nothing if %s', async (_, fail) => {
  const writing = shelf.write(['books'], async (stores) => {
    const books = stores.objectStore('books');
    await books.put({ id: 1, title: 'one' });
    await fail(books as never);
  });
  await expect(writing).rejects.toThrow();
  expect(await titles()).toEqual([]);
});

test('a record is kept even if its page is closed right after `put`', async () => {
  const frame = document.createElement('iframe');
  // The `read` opens the connection beforehand, so `put` needn't wait for an upgrade. The patched
  // `put` removes the frame two microtasks after the request, when `commit` has already been
  // called in the same synchronous run.
  frame.srcdoc = `<script type="module">
    import { createDatabase } from '${new URL('./database.ts', import.meta.url).href}';
    const upgrade = (database) => database.createObjectStore('books', { keyPath: 'id' });
    const shelf = createDatabase({ name: '${name}', version: 1, upgrade });
    await shelf.read(['books'], () => {});
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (...item) {
      queueMicrotask(() => queueMicrotask(() => frameElement.remove()));
      return put.apply(this, item);
    };
    shelf.put('books', { id: 1, title: 'the last word' });
  </script>`;
  document.body.append(frame);
  await expect.poll(() => frame.isConnected).toBe(false);
  expect(await titles()).toEqual(['the last word']);
});

test("an older page closes its connection for a newer version, and can't open the database any more", async () => {
  await shelf.write(['books'], (stores) =>
    stores.objectStore('books').put({ id: 1, title: 'one' }),
  );
  const newer = openShelf(name, 2);
  expect(await newer.read(['loans'], (stores) => stores.objectStore('loans').count())).toBe(0);
  // The old connection was closed for the newer version, so this tries to open version 1 again,
  // which IndexedDB refuses once the database is at version 2.
  await expect(titles()).rejects.toThrow(/version/);
});

test.each(['', ', and a third waits for it'])(
  'opening fails if another page blocks it, and succeeds after that page has closed%s',
  async (third) => {
    const openRaw = (version: number, store: string) =>
      new Promise<IDBDatabase>((resolve) => {
        const request = indexedDB.open(name, version);
        request.onupgradeneeded = () => request.result.createObjectStore(store, { keyPath: 'id' });
        request.onsuccess = () => resolve(request.result);
      });
    // Has no handler for `versionchange`, so it stays open and blocks version 2 until it is closed
    // below.
    const older = await openRaw(1, 'books');
    // This request is queued before that of `newer`, so it creates `loans`, and `newer` then finds
    // version 2 in place.
    if (third) void openRaw(2, 'loans').then((database) => database.close());
    const newer = openShelf(name, 2);
    const count = () => newer.read(['loans'], (stores) => stores.objectStore('loans').count());
    await expect(count()).rejects.toThrow(/another page/);
    await expect(count()).rejects.toThrow(/another page/);
    older.close();
    await expect.poll(() => count().catch(() => -1)).toBe(0);
  },
);

test("opens again if the browser doesn't answer the first request", async () => {
  const open = indexedDB.open.bind(indexedDB);
  const silence = (event: Event) => event.stopImmediatePropagation();
  const opening = vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    // Under the real name, this request would create version 1 without stores, and the retry would
    // get no upgrade. The listeners are added before the caller's own, so they can hide both
    // events from it.
    const request = open(`${name}-lost`);
    for (const event of ['upgradeneeded', 'success']) request.addEventListener(event, silence);
    return request;
  });
  onTestFinished(() => opening.mockRestore());
  expect(await titles()).toEqual([]);
});
