/*
 * Checks how `PrimaryCopy` builds a part from 100 chunks, by counting the pieces in each `Blob`
 * and watching for reads of stored chunks.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { CaptureClock } from './captureClock.ts';
import { PrimaryCopy } from './primaryCopy.ts';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('joins few chunks at a time, and reads none back from the disk', async () => {
  const joined: number[] = [];
  class CountedBlob extends Blob {
    constructor(pieces: BlobPart[] = [], options?: BlobPropertyBag) {
      super(pieces, options);
      joined.push(pieces.length);
    }
  }
  // `PrimaryCopy` looks up the global `Blob` at each call, so its joins are counted too.
  vi.stubGlobal('Blob', CountedBlob);
  const readChunks = vi.spyOn(storedPieces, 'getPrimaryChunks');
  const ignore = () => {};
  const primary = new PrimaryCopy({
    localId: 'long',
    mimeType: 'audio/webm',
    clock: new CaptureClock(Date.now()),
    onChunkFailure: ignore,
    onPartFailure: ignore,
    onPart: ignore,
  });
  const second = new Blob(['one second']);
  for (let index = 0; index < 100; index += 1) primary.append(second);
  await primary.seal();
  vi.unstubAllGlobals();
  // Joins happen at chunks 32, 63 and 94, because a joined blob is the first piece of the next
  // group. `seal` joins the last 7 pieces.
  expect(Math.max(...joined)).toBeLessThanOrEqual(32);
  expect(readChunks).not.toHaveBeenCalled();
  const [part] = await storedPieces.getMultipartParts('long');
  expect(part!.blob!.size).toBe(100 * second.size);
  await storedPieces.replace('long');
});
