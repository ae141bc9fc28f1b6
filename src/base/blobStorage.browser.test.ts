import { expect, test, vi } from 'vitest';
import { storeBlob, withBlob } from './blobStorage.ts';

test('a browser that keeps no blobs keeps their bytes, which come back as a blob', async () => {
  const kept: { blob?: Blob }[] = [];
  const store = vi.fn(async (blob?: Blob) => {
    if (blob instanceof Blob) throw new DOMException('Cannot store a blob', 'DataCloneError');
    kept.push(structuredClone({ blob }));
  });
  await storeBlob(new Blob(['one'], { type: 'audio/mp4' }), store);
  await storeBlob(new Blob(['two']), store);
  expect(store).toHaveBeenCalledTimes(3);
  const blobs = kept.map((item) => withBlob(item).blob!);
  expect(blobs[0]!.type).toBe('audio/mp4');
  expect(await Promise.all(blobs.map((blob) => blob.text()))).toEqual(['one', 'two']);
});
