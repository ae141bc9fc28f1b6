import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import { hasReplays, replayDatabase } from './replayDatabase.ts';

/** One video on its way to the service. */
export interface ConferenceReplayManifest {
  /** As the service calls it. */
  replayUploadId: string;
  /** The service has not heard of it yet: until then it goes by a name of its own. */
  isUnnamed?: boolean;
  ownerUserId: number;
  conferenceId: number;
  sessionId: number;
  broadcastId: number;
  filename: string;
  mimeType: string;
  startedAtMs: number;
  /** Where it begins in the sound of the broadcast, to which its lines belong. */
  soundStartMs?: number;
  savedAtMs?: number;
  /** As far as it is recorded, without the pauses. */
  durationMs: number;
  /** In bytes. */
  recommendedPartSize: number;
  nextChunkSequence: number;
  nextPartNumber: number;
  /** Without it nobody could play the rest. Present once the first part is with the service. */
  beginning?: ArrayBuffer;
  /** The service takes no more of it. */
  isRefused?: boolean;
}

interface Piece {
  /** The upload's id, a colon, and the place of the piece. */
  key: string;
  replayUploadId: string;
  blob: Blob;
}

/** A piece as the recorder gave it. */
interface ConferenceReplayChunk extends Piece {
  sequence: number;
}

/** Chunks that travel together. */
export interface ConferenceReplayStagedPart extends Piece {
  partNumber: number;
  sizeBytes: number;
}

interface Pieces<Item> {
  key: string;
  value: Item;
  indexes: { replayUploadId: string };
}

interface Replays extends DBSchema {
  manifests: { key: string; value: ConferenceReplayManifest };
  chunks: Pieces<ConferenceReplayChunk>;
  parts: Pieces<ConferenceReplayStagedPart>;
}

const pieces = ['chunks', 'parts'] as const;

const database = createDatabase<Replays>({
  name: replayDatabase,
  version: 1,
  upgrade(opened) {
    opened.createObjectStore('manifests', { keyPath: 'replayUploadId' });
    for (const name of pieces)
      opened
        .createObjectStore(name, { keyPath: 'key' })
        .createIndex('replayUploadId', 'replayUploadId');
  },
});

const bySequence = (one: ConferenceReplayChunk, other: ConferenceReplayChunk) =>
  one.sequence - other.sequence;
const byPartNumber = (one: ConferenceReplayStagedPart, other: ConferenceReplayStagedPart) =>
  one.partNumber - other.partNumber;

export const putReplayManifest = (manifest: ConferenceReplayManifest): Promise<void> =>
  database.put('manifests', { ...manifest, savedAtMs: Date.now() });

export const allReplayManifests = (): Promise<ConferenceReplayManifest[]> =>
  database.read(['manifests'], (stores) => stores.objectStore('manifests').getAll());

export async function putReplayChunk(
  replayUploadId: string,
  sequence: number,
  blob: Blob,
): Promise<void> {
  const key = `${replayUploadId}:${sequence}`;
  await database.put('chunks', await withStorable({ key, replayUploadId, sequence, blob }));
}

export async function keptReplayChunks(uploadId: string): Promise<ConferenceReplayChunk[]> {
  const stored = await database.read(['chunks'], (stores) =>
    stores.objectStore('chunks').index('replayUploadId').getAll(uploadId),
  );
  return stored.map(withBlob).toSorted(bySequence);
}

export async function stagedReplayParts(uploadId: string): Promise<ConferenceReplayStagedPart[]> {
  const stored = await database.read(['parts'], (stores) =>
    stores.objectStore('parts').index('replayUploadId').getAll(uploadId),
  );
  return stored.map(withBlob).toSorted(byPartNumber);
}

/** As many of the first chunks as make a part, or all of them where they are too few. */
function chunksOfPart(
  chunks: readonly ConferenceReplayChunk[],
  partSize: number,
): ConferenceReplayChunk[] {
  let size = 0;
  return chunks.filter(({ blob }) => {
    const isWanted = size < partSize;
    size += blob.size;
    return isWanted;
  });
}

/** Makes the next part out of the first chunks, if they have at least so many bytes, and tells whether it did. */
export async function stageReplayPart(
  {
    replayUploadId,
    mimeType,
    nextPartNumber: partNumber,
    recommendedPartSize,
  }: ConferenceReplayManifest,
  leastBytes: number,
): Promise<boolean> {
  // After a long time without a network, all of them at once would be more than the store takes in one part.
  const chunks = chunksOfPart(await keptReplayChunks(replayUploadId), recommendedPartSize);
  const blob = new Blob(
    chunks.map((chunk) => chunk.blob),
    { type: mimeType },
  );
  if (chunks.length === 0 || blob.size < leastBytes) return false;
  const key = `${replayUploadId}:${partNumber}`;
  const part = { key, replayUploadId, partNumber, sizeBytes: blob.size, blob };
  const stored = await withStorable(part);
  // In one step, so that no second is ever missing from both, or in both.
  await database.write([...pieces], async (stores) => {
    await stores.objectStore('parts').put(stored);
    for (const chunk of chunks) await stores.objectStore('chunks').delete(chunk.key);
  });
  return true;
}

export const deleteStagedReplayPart = (key: string): Promise<void> =>
  database.write(['parts'], (stores) => stores.objectStore('parts').delete(key));

/** Keeps what was filmed under the name that the service has given it. */
export const renameReplay = (before: string, manifest: ConferenceReplayManifest): Promise<void> =>
  database.write(['manifests', 'chunks'], async (stores) => {
    const { replayUploadId } = manifest;
    const chunks = stores.objectStore('chunks');
    for (const chunk of await chunks.index('replayUploadId').getAll(before)) {
      await chunks.put({ ...chunk, replayUploadId, key: `${replayUploadId}:${chunk.sequence}` });
      await chunks.delete(chunk.key);
    }
    await stores.objectStore('manifests').put({ ...manifest, savedAtMs: Date.now() });
    await stores.objectStore('manifests').delete(before);
  });

/** Forgets an upload with all that is left of its video. */
export const deleteReplayUploadRecords = (uploadId: string): Promise<void> =>
  database.write(['manifests', ...pieces], async (stores) => {
    await stores.objectStore('manifests').delete(uploadId);
    for (const name of pieces) {
      const store = stores.objectStore(name);
      for (const key of await store.index('replayUploadId').getAllKeys(uploadId))
        await store.delete(key);
    }
  });

/** The organizer's account is gone: nobody could ever send or see their videos. */
export async function deleteReplaysOf(userId: number): Promise<void> {
  if (!(await hasReplays())) return;
  for (const { ownerUserId, replayUploadId } of await allReplayManifests())
    if (ownerUserId === userId) await deleteReplayUploadRecords(replayUploadId);
}
