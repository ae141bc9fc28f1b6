import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import type { Copy } from './copy.ts';
import type {
  SegmentedRecordingChunk,
  SegmentedRecordingPart,
  SegmentedRecordingSegment,
} from './pieces.ts';
import { trackWrite, unlessSilent } from './silentDatabase.ts';

interface Pieces<Piece> {
  key: string;
  value: Piece;
  indexes: { localId: string };
}

interface SegmentedRecordings extends DBSchema {
  /** The copies. The store still has the name from the first version. */
  manifests: { key: string; value: Copy };
  segments: Pieces<SegmentedRecordingSegment>;
  parts: Pieces<SegmentedRecordingPart>;
  chunks: Pieces<SegmentedRecordingChunk>;
}

const pieces = ['segments', 'parts', 'chunks'] as const;
const everything = ['manifests', ...pieces] as const;

const database = createDatabase<SegmentedRecordings>({
  name: 'vorlane-recording-segments',
  version: 1,
  upgrade(opened) {
    opened.createObjectStore('manifests', { keyPath: 'localId' });
    for (const name of pieces)
      opened.createObjectStore(name, { keyPath: 'id' }).createIndex('localId', 'localId');
  },
});

/** Returns ids that sort by sequence number, so that a range of chunks can be deleted without reading them. */
export const chunkId = (localId: string, sequence: number): string =>
  `${localId}:chunk:${String(sequence).padStart(9, '0')}`;

export const write: typeof database.write = (stores, work) =>
  unlessSilent(trackWrite(database.write(stores, work)));

export const read: typeof database.read = (stores, work) =>
  unlessSilent(database.read(stores, work));

/** Returns changes to the latest state of an item, or undefined to leave the item as it is. */
export type Change<Item> = (item: Item) => Partial<Item> | undefined;

/** Pieces of recordings, as they are written during the recording. */
export const storedPieces = {
  putSegment: (segment: SegmentedRecordingSegment) =>
    trackWrite(withStorable(segment).then((stored) => database.put('segments', stored))),
  /** Does nothing if the segment has been deleted. */
  updateSegment: (id: string, changes: Partial<SegmentedRecordingSegment>) =>
    write(['segments'], async (stores) => {
      const segments = stores.objectStore('segments');
      const segment = await segments.get(id);
      if (segment) await segments.put({ ...segment, ...changes, updatedAt: Date.now() });
    }),
  /** Returns the segments in the order in which they were recorded. */
  getSegments: async (localId: string) => {
    const segments = await read(['segments'], (stores) =>
      stores.objectStore('segments').index('localId').getAll(localId),
    );
    return segments.map(withBlob).toSorted((one, other) => one.sequence - other.sequence);
  },

  /** Stores a part and deletes its chunks in one transaction, so that no sound gets lost. */
  putMultipartPart: (part: SegmentedRecordingPart) =>
    trackWrite(
      withStorable(part).then((stored) =>
        database.write(['parts', 'chunks'], async (stores) => {
          await stores.objectStore('parts').put(stored);
          const last = part.lastPrimarySequence;
          if (!part.blob || last === undefined) return;
          const covered = IDBKeyRange.bound(chunkId(part.localId, 0), chunkId(part.localId, last));
          await stores.objectStore('chunks').delete(covered);
        }),
      ),
    ),
  getMultipartParts: async (localId: string) => {
    const parts = await read(['parts'], (stores) =>
      stores.objectStore('parts').index('localId').getAll(localId),
    );
    return parts.map(withBlob).toSorted((one, other) => one.partNumber - other.partNumber);
  },
  /** Calls `change` with the latest state of each part. */
  updateMultipartParts: (localId: string, change: Change<SegmentedRecordingPart>) =>
    write(['parts'], async (stores) => {
      const parts = stores.objectStore('parts');
      for (const part of await parts.index('localId').getAll(localId)) {
        const changes = change(part);
        if (changes) await parts.put({ ...part, ...changes, updatedAt: Date.now() });
      }
    }),

  putPrimaryChunk: (chunk: SegmentedRecordingChunk) =>
    trackWrite(withStorable(chunk).then((stored) => database.put('chunks', stored))),
  getPrimaryChunks: async (localId: string) => {
    const chunks = await read(['chunks'], (stores) =>
      stores.objectStore('chunks').index('localId').getAll(localId),
    );
    return chunks.map(withBlob).toSorted((one, other) => one.sequence - other.sequence);
  },

  /** Deletes the record and all pieces of a recording, or replaces them with `copy` and `parts`. */
  replace: (localId: string, copy?: Copy, parts: SegmentedRecordingPart[] = []) =>
    unlessSilent(
      trackWrite(
        Promise.all(parts.map(withStorable)).then((stored) =>
          database.write([...everything], async (stores) => {
            for (const name of pieces) {
              const store = stores.objectStore(name);
              for (const id of await store.index('localId').getAllKeys(localId))
                await store.delete(id);
            }
            const records = stores.objectStore('manifests');
            await (copy ? records.put(copy) : records.delete(localId));
            for (const part of stored) await stores.objectStore('parts').put(part);
          }),
        ),
      ),
    ),
};

/** Deletes the blobs of uploaded parts. Call this only if the whole file is on the disk. */
export const dropUploadedPartBlobs = (localId: string): Promise<void> =>
  storedPieces.updateMultipartParts(localId, ({ phase, blob }) =>
    phase === 'UPLOADED' && blob ? { blob: undefined } : undefined,
  );

/** Whether any sound of the recording is stored in pieces. */
export async function holdsPieces(localId: string): Promise<boolean> {
  const found = await Promise.all([
    storedPieces.getSegments(localId),
    storedPieces.getMultipartParts(localId),
    storedPieces.getPrimaryChunks(localId),
  ]);
  return found.flat().some(({ blob }) => blob !== undefined && blob.size > 0);
}
