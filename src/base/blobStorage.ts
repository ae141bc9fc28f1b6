import type { DBSchema } from 'idb';
import { createDatabase } from './database.ts';
import { isDiskFull } from './isDiskFull.ts';

/** The stored form of a blob in a database that can't keep blobs. */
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
 * WebKit can't store blobs in private windows, and a store that received one may stop responding until its page is
 * closed. So a test blob is written to a database of its own first.
 */
const tryBlob = (): Promise<boolean> =>
  trials.put('blobs', { id: 0, blob: new Blob(['?']) }).then(() => true, isDiskFull);

let takesBlobs: Promise<boolean> | undefined;

/** In bytes. Chromium itself stores larger records as blobs. */
const mostInRecord = 60_000;

/**
 * Returns a record in the form in which it can be stored. Small blobs become bytes, because a blob may be lost if the
 * page is closed while it is being written.
 */
export async function withStorable<Item extends { blob?: Blob }>(item: Item): Promise<Item> {
  if (!item.blob) return item;
  if (item.blob.size > mostInRecord && (await (takesBlobs ??= tryBlob()))) return item;
  const stored: StoredBytes = { bytes: await item.blob.arrayBuffer(), type: item.blob.type };
  return { ...item, blob: stored };
}

/** Returns a stored record with its original blob. */
export function withBlob<Item extends { blob?: Blob }>(item: Item): Item {
  if (!item.blob || item.blob instanceof Blob) return item;
  const { bytes, type } = item.blob as StoredBytes;
  return { ...item, blob: new Blob([bytes], { type }) };
}
