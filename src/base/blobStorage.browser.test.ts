/*
 * Checks both reasons for which `withStorable` turns a blob into bytes, a browser that refuses
 * blobs and a small size, and that `withBlob` restores type and content.
 */
import { expect, test, vi } from 'vitest';
import { withBlob, withStorable } from './blobStorage.ts';

test("stores the bytes of a blob if the browser can't store blobs, and returns a blob", async () => {
  // Kept from before the spy, so that records without a blob still reach the real method.
  const { put } = IDBObjectStore.prototype;
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    item,
  ) {
    if (item.blob instanceof Blob) throw new DOMException('Cannot store a blob', 'UnknownError');
    return put.call(this, item);
  });
  // 4 × 50,000 = 200,000 bytes exceed the limit of 60,000, so only the failed trial can lead to
  // bytes.
  const text = 'long'.repeat(50_000);
  const stored = await withStorable({ id: 1, blob: new Blob([text], { type: 'audio/mp4' }) });
  expect(stored.blob).not.toBeInstanceOf(Blob);
  const { blob } = withBlob(structuredClone(stored));
  expect(blob.type).toBe('audio/mp4');
  expect(await blob.text()).toBe(text);
});

test('stores short sound as bytes, so that a page that is being closed leaves a whole record or none', async () => {
  const stored = await withStorable({ id: 1, blob: new Blob(['one'], { type: 'audio/webm' }) });
  expect(stored.blob).not.toBeInstanceOf(Blob);
  const { blob } = withBlob(structuredClone(stored));
  expect([blob.type, await blob.text()]).toEqual(['audio/webm', 'one']);
});
