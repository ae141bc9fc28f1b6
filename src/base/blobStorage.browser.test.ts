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
  const stored = await withStorable({ id: 1, blob: new Blob(['one'], { type: 'audio/mp4' }) });
  expect(stored.blob).not.toBeInstanceOf(Blob);
  const { blob } = withBlob(structuredClone(stored));
  expect([blob.type, await blob.text()]).toEqual(['audio/mp4', 'one']);
});
