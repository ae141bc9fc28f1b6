import { expect, test, vi } from 'vitest';
import { withBlob, withStorable } from './blobStorage.ts';

test('a browser that keeps no blobs is given their bytes, which come back as a blob', async () => {
  const { put } = IDBObjectStore.prototype;
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    item,
  ) {
    if (item.blob instanceof Blob) throw new DOMException('Cannot store a blob', 'UnknownError');
    return put.call(this, item);
  });
  const text = 'long'.repeat(50_000);
  const stored = await withStorable({ id: 1, blob: new Blob([text], { type: 'audio/mp4' }) });
  expect(stored.blob).not.toBeInstanceOf(Blob);
  const { blob } = withBlob(structuredClone(stored));
  expect(blob.type).toBe('audio/mp4');
  expect(await blob.text()).toBe(text);
});

test('the last second of a page that is closed is whole, or not there: its record needs no blob', async () => {
  const stored = await withStorable({ id: 1, blob: new Blob(['one'], { type: 'audio/webm' }) });
  expect(stored.blob).not.toBeInstanceOf(Blob);
  const { blob } = withBlob(structuredClone(stored));
  expect([blob.type, await blob.text()]).toEqual(['audio/webm', 'one']);
});
