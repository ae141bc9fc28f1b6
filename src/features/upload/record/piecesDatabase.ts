import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { SilentDatabaseError } from './failures.ts';
import type {
  SegmentedRecordingChunk,
  SegmentedRecordingManifest,
  SegmentedRecordingPart,
  SegmentedRecordingSegment,
} from './pieces.ts';

interface Pieces<Piece> {
  key: string;
  value: Piece;
  indexes: { localId: string };
}

interface SegmentedRecordings extends DBSchema {
  manifests: { key: string; value: SegmentedRecordingManifest };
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

/** In milliseconds. Another page may keep the database busy for ever, and somebody waits for the end of a recording. */
const patience = 15_000;
/** How often it is looked whether there was an answer. */
const lookInterval = 500;

const writing = new Set<Promise<unknown>>();
/** Since when nothing was answered, while there is something to answer. */
let silentSince = 0;

function track<Result>(written: Promise<Result>): Promise<Result> {
  const end = () => {
    writing.delete(written);
    silentSince = performance.now();
  };
  if (writing.size === 0) silentSince = performance.now();
  writing.add(written);
  written.then(end, end);
  return written;
}

const isSilent = () => writing.size > 0 && performance.now() - silentSince > patience;

/** The outcome of the work, however long it takes, unless the database has fallen silent. The work itself goes on. */
export async function unlessSilent<Result>(work: Promise<Result>): Promise<Result> {
  const ended = work.then((result) => ({ result }));
  // A page that stood still for so long gets the answers right after.
  for (let wasSilent = false; ; wasSilent = isSilent()) {
    const answer = await withSoftTimeout(ended, lookInterval);
    if (answer) return answer.result;
    if (wasSilent && isSilent()) throw new SilentDatabaseError('The database does not answer');
  }
}

const write: typeof database.write = (stores, work) =>
  unlessSilent(track(database.write(stores, work)));

const read: typeof database.read = (stores, work) => unlessSilent(database.read(stores, work));

/** Settles when nothing is being written any more, or nothing can be. */
export async function waitForSegmentedWrites(): Promise<void> {
  while (writing.size > 0 && !isSilent())
    await unlessSilent(Promise.allSettled(writing)).catch(() => {});
}

type Change<Item> = (item: Item) => Partial<Item> | undefined;
type Manifest = SegmentedRecordingManifest;

/** What a full disk has refused to note of recordings, by local id. It counts for this page, until there is room. */
const unwritten = new Map<string, Partial<Manifest>>();

const withUnwritten = (manifest: Manifest): Manifest => ({
  ...manifest,
  ...unwritten.get(manifest.localId),
});

async function writeChange(
  localId: string,
  change: Change<Manifest>,
): Promise<Manifest | undefined> {
  const changed = await write(['manifests'], async (stores) => {
    const manifests = stores.objectStore('manifests');
    const manifest = await manifests.get(localId);
    const changes = manifest && change(withUnwritten(manifest));
    if (!changes) return undefined;
    const written = { ...withUnwritten(manifest), ...changes, updatedAt: Date.now() };
    await manifests.put(written);
    return written;
  });
  if (changed) unwritten.delete(localId);
  return changed;
}

async function keepInMind(
  localId: string,
  change: Change<Manifest>,
): Promise<Manifest | undefined> {
  const manifest = await segmentedRecordings.getManifest(localId);
  const changes = manifest && change(manifest);
  if (!changes) return undefined;
  unwritten.set(localId, { ...unwritten.get(localId), ...changes });
  return { ...manifest, ...changes };
}

/** What this device holds of recordings that are sent piece by piece. */
export const segmentedRecordings = {
  putManifest: (manifest: SegmentedRecordingManifest) =>
    write(['manifests'], async (stores) => {
      await stores.objectStore('manifests').put(manifest);
    }),
  getManifest: async (localId: string) => {
    const manifest = await read(['manifests'], (stores) =>
      stores.objectStore('manifests').get(localId),
    );
    return manifest && withUnwritten(manifest);
  },
  getAllManifests: async () => {
    const all = await read(['manifests'], (stores) => stores.objectStore('manifests').getAll());
    return all.map(withUnwritten);
  },
  /** Changes the manifest as it is by then. Nothing is written, or given, where the change says nothing. */
  updateManifest: async (localId: string, change: Change<Manifest>) => {
    try {
      return await writeChange(localId, change);
    } catch (failure) {
      if (!isDiskFull(failure)) throw failure;
      return keepInMind(localId, change);
    }
  },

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

  deleteRecording: async (localId: string) => {
    await replace(localId);
    unwritten.delete(localId);
  },
  /** Puts another plan in the place of all that is held of the recording. */
  replaceRecording: (manifest: SegmentedRecordingManifest, parts: SegmentedRecordingPart[]) =>
    replace(manifest.localId, manifest, parts),
};

const replace = (
  localId: string,
  manifest?: SegmentedRecordingManifest,
  parts: SegmentedRecordingPart[] = [],
) =>
  track(
    Promise.all(parts.map(withStorable)).then((stored) =>
      database.write([...everything], async (stores) => {
        for (const name of pieces) {
          const store = stores.objectStore(name);
          for (const id of await store.index('localId').getAllKeys(localId)) await store.delete(id);
        }
        const manifests = stores.objectStore('manifests');
        await (manifest ? manifests.put(manifest) : manifests.delete(localId));
        for (const part of stored) await stores.objectStore('parts').put(part);
      }),
    ),
  );

/** A copy of the whole file is safe: what was sent need not be kept twice. */
export const dropUploadedPartBlobs = (localId: string): Promise<void> =>
  segmentedRecordings.updateMultipartParts(localId, ({ phase, blob }) =>
    phase === 'UPLOADED' && blob ? { blob: undefined } : undefined,
  );
