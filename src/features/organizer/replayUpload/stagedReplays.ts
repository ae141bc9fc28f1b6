import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { createDatabase } from '#base/database.ts';
import { hasReplays, replayDatabase } from './replayDatabase.ts';

/** The record of a video that is being recorded or uploaded. */
export interface ConferenceReplayManifest {
  /** The id of the upload at the service. */
  replayUploadId: string;
  /** Set while `replayUploadId` is a temporary id, because the service has not created the upload yet. */
  isUnnamed?: boolean;
  ownerUserId: number;
  conferenceId: number;
  sessionId: number;
  broadcastId: number;
  filename: string;
  mimeType: string;
  startedAtMs: number;
  /** The position in the broadcast's sound recording at which the video begins. */
  soundStartMs?: number;
  savedAtMs?: number;
  /** The recorded time, without pauses. */
  durationMs: number;
  /** In bytes. */
  recommendedPartSize: number;
  nextChunkSequence: number;
  nextPartNumber: number;
}

interface Piece {
  /** The id of the upload, a colon, and the number of the piece. */
  key: string;
  replayUploadId: string;
  blob: Blob;
}

/** A piece of the video as the recorder has delivered it. */
interface ConferenceReplayChunk extends Piece {
  sequence: number;
}

/** Several chunks that are uploaded together. */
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

/** Returns the first chunks that are large enough for a part, or all chunks if they are too few. */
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

/** Joins the first chunks into the next part if they have at least `leastBytes`. Returns whether a part was created. */
export async function stageReplayPart(
  {
    replayUploadId,
    mimeType,
    nextPartNumber: partNumber,
    recommendedPartSize,
  }: ConferenceReplayManifest,
  leastBytes: number,
): Promise<boolean> {
  // After a long time without a network, all chunks together would be too large for one part.
  const chunks = chunksOfPart(await keptReplayChunks(replayUploadId), recommendedPartSize);
  const blob = new Blob(
    chunks.map((chunk) => chunk.blob),
    { type: mimeType },
  );
  if (chunks.length === 0 || blob.size < leastBytes) return false;
  const key = `${replayUploadId}:${partNumber}`;
  const part = { key, replayUploadId, partNumber, sizeBytes: blob.size, blob };
  const stored = await withStorable(part);
  // Use one transaction, so that a crash can't lose chunks or store them twice.
  await database.write([...pieces], async (stores) => {
    await stores.objectStore('parts').put(stored);
    for (const chunk of chunks) await stores.objectStore('chunks').delete(chunk.key);
  });
  return true;
}

export const deleteStagedReplayPart = (key: string): Promise<void> =>
  database.write(['parts'], (stores) => stores.objectStore('parts').delete(key));

/** Stores a video under the id that the service has assigned. */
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

/** Deletes the record of an upload and the rest of its video from this device. */
export const deleteReplayUploadRecords = (uploadId: string): Promise<void> =>
  database.write(['manifests', ...pieces], async (stores) => {
    await stores.objectStore('manifests').delete(uploadId);
    for (const name of pieces) {
      const store = stores.objectStore(name);
      for (const key of await store.index('replayUploadId').getAllKeys(uploadId))
        await store.delete(key);
    }
  });

/** Deletes the videos of a user whose account was deleted. These videos could never be uploaded. */
export async function deleteReplaysOf(userId: number): Promise<void> {
  if (!(await hasReplays())) return;
  for (const { ownerUserId, replayUploadId } of await allReplayManifests())
    if (ownerUserId === userId) await deleteReplayUploadRecords(replayUploadId);
}
