import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { SilentDatabaseError } from './failures.ts';
import type {
  SegmentedRecordingChunk,
  SegmentedRecordingPart,
  SegmentedRecordingSegment,
} from './pieces.ts';
import type { Copy } from './copy.ts';

interface Pieces<Piece> {
  key: string;
  value: Piece;
  indexes: { localId: string };
}

interface SegmentedRecordings extends DBSchema {
  /** The records themselves, under the name that the first version gave them. */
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

/** Of one recording they sort by sequence, so that many can be deleted in one step, unread. */
export const chunkId = (localId: string, sequence: number): string =>
  `${localId}:chunk:${String(sequence).padStart(9, '0')}`;

/** Another page may keep the database busy for ever, and somebody waits for the end of a recording. */
const patienceMs = 15_000;
/** How often it is looked whether there was an answer. */
const lookInterval = 500;

const writing = new Set<Promise<unknown>>();
/** Since when nothing was answered, while there is something to answer. */
let silentSince = 0;
/** Somebody has waited in vain since then. */
let isGivenUp = false;

function track<Result>(written: Promise<Result>): Promise<Result> {
  const end = () => {
    writing.delete(written);
    silentSince = performance.now();
    isGivenUp = false;
  };
  if (writing.size === 0) silentSince = performance.now();
  writing.add(written);
  written.then(end, end);
  return written;
}

const isSilent = () => writing.size > 0 && performance.now() - silentSince > patienceMs;

/** The outcome of the work, however long it takes, unless the database has fallen silent. The work itself goes on. */
export async function unlessSilent<Result>(work: Promise<Result>): Promise<Result> {
  const ended = work.then((result) => ({ result }));
  // A page that stood still for so long gets the answers right after.
  for (let wasSilent = isGivenUp; ; wasSilent = isSilent()) {
    const answer = await withSoftTimeout(ended, isGivenUp ? lookInterval / 10 : lookInterval);
    if (answer) return answer.result;
    if (!wasSilent || !isSilent()) continue;
    isGivenUp = true;
    throw new SilentDatabaseError('The database does not answer');
  }
}

export const write: typeof database.write = (stores, work) =>
  unlessSilent(track(database.write(stores, work)));

export const read: typeof database.read = (stores, work) =>
  unlessSilent(database.read(stores, work));

/** Settles when nothing is being written any more, or nothing can be. */
export async function waitForSegmentedWrites(): Promise<void> {
  while (writing.size > 0 && !isSilent())
    await unlessSilent(Promise.allSettled(writing)).catch(() => {});
}

/** What to change of something as it is by then; nothing leaves it alone. */
export type Change<Item> = (item: Item) => Partial<Item> | undefined;

/** The sound of recordings in pieces, as it is written while they are made. */
export const storedPieces = {
  putSegment: (segment: SegmentedRecordingSegment) =>
    track(withStorable(segment).then((stored) => database.put('segments', stored))),
  /** Changes a segment, unless it has been deleted meanwhile. */
  updateSegment: (id: string, changes: Partial<SegmentedRecordingSegment>) =>
    write(['segments'], async (stores) => {
      const segments = stores.objectStore('segments');
      const segment = await segments.get(id);
      if (segment) await segments.put({ ...segment, ...changes, updatedAt: Date.now() });
    }),
  /** In the order in which they were recorded, like the parts and the chunks. */
  getSegments: async (localId: string) => {
    const segments = await read(['segments'], (stores) =>
      stores.objectStore('segments').index('localId').getAll(localId),
    );
    return segments.map(withBlob).toSorted((one, other) => one.sequence - other.sequence);
  },

  /** The chunks that the part holds go in the same step: no second is ever missing from both. */
  putMultipartPart: (part: SegmentedRecordingPart) =>
    track(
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
  /** Changes the parts of a recording as they are by then. */
  updateMultipartParts: (localId: string, change: Change<SegmentedRecordingPart>) =>
    write(['parts'], async (stores) => {
      const parts = stores.objectStore('parts');
      for (const part of await parts.index('localId').getAll(localId)) {
        const changes = change(part);
        if (changes) await parts.put({ ...part, ...changes, updatedAt: Date.now() });
      }
    }),

  putPrimaryChunk: (chunk: SegmentedRecordingChunk) =>
    track(withStorable(chunk).then((stored) => database.put('chunks', stored))),
  getPrimaryChunks: async (localId: string) => {
    const chunks = await read(['chunks'], (stores) =>
      stores.objectStore('chunks').index('localId').getAll(localId),
    );
    return chunks.map(withBlob).toSorted((one, other) => one.sequence - other.sequence);
  },

  /** Deletes them with the record itself, or puts another plan in their place. */
  replace: (localId: string, copy?: Copy, parts: SegmentedRecordingPart[] = []) =>
    unlessSilent(
      track(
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

/** The whole file is safe: what was sent need not be kept twice. */
export const dropUploadedPartBlobs = (localId: string): Promise<void> =>
  storedPieces.updateMultipartParts(localId, ({ phase, blob }) =>
    phase === 'UPLOADED' && blob ? { blob: undefined } : undefined,
  );

/** Whether there is any sound in pieces. */
export async function holdsPieces(localId: string): Promise<boolean> {
  const found = await Promise.all([
    storedPieces.getSegments(localId),
    storedPieces.getMultipartParts(localId),
    storedPieces.getPrimaryChunks(localId),
  ]);
  return found.flat().some(({ blob }) => blob !== undefined && blob.size > 0);
}
