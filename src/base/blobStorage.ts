import type { DBSchema } from 'idb';
import { createDatabase } from './database.ts';
import { isDiskFull } from './isDiskFull.ts';

/** A blob as it lies in a database that takes none. */
interface StoredBytes {
  bytes: ArrayBuffer;
  type: string;
}

interface Trials extends DBSchema {
  blobs: { key: number; value: { id: number; blob: Blob } };
}

const trials = createDatabase<Trials>({
  name: 'vorlane-blob-trials',
  version: 1,
  upgrade: (database) => void database.createObjectStore('blobs', { keyPath: 'id' }),
});

/**
 * WebKit keeps no blobs in private windows. A store that is given one may answer nothing more until its page is closed,
 * so the first blob goes into a store that holds nothing else.
 */
const tryBlob = (): Promise<boolean> =>
  trials.put('blobs', { id: 0, blob: new Blob(['?']) }).then(() => true, isDiskFull);

let takesBlobs: Promise<boolean> | undefined;

/** In bytes. Of a longer record, Chromium makes a blob itself. */
const mostInRecord = 60_000;

/**
 * A record as it can be stored: with the bytes of its blob where they are few, so that it gets there even if its page is
 * closed, or where the browser keeps no blobs.
 */
export async function withStorable<Item extends { blob?: Blob }>(item: Item): Promise<Item> {
  if (!item.blob) return item;
  if (item.blob.size > mostInRecord && (await (takesBlobs ??= tryBlob()))) return item;
  const stored: StoredBytes = { bytes: await item.blob.arrayBuffer(), type: item.blob.type };
  return { ...item, blob: stored };
}

/** A record as it was before its blob was stored. */
export function withBlob<Item extends { blob?: Blob }>(item: Item): Item {
  if (!item.blob || item.blob instanceof Blob) return item;
  const { bytes, type } = item.blob as StoredBytes;
  return { ...item, blob: new Blob([bytes], { type }) };
}
