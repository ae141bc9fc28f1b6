import { type IDBPObjectStore, unwrap } from 'idb';
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  connected,
  type Continuity,
  type ContinuityDatabase,
  type NewPcmFrame,
  type PersistedPcmFrame,
  transportKeyOf,
  withContinuityDatabase,
  withKeys,
} from './continuityDatabase.ts';

/** A text that sorts after every key. */
const last = '\uffff';

/** Stores the frames. Resolves when all of them are on the disk. */
export const putPcmFrames = (frames: NewPcmFrame | NewPcmFrame[]): Promise<void> =>
  withContinuityDatabase(
    (database) =>
      new Promise((resolve, reject) => {
        // Don't use the wrapper objects of `idb` here, because they would need too much memory in a long recording.
        const transaction = unwrap(database).transaction('audio', 'readwrite', {
          durability: 'strict',
        });
        transaction.oncomplete = () => resolve();
        transaction.onabort = () =>
          reject(
            transaction.error ?? new DOMException('Recording transaction aborted', 'AbortError'),
          );
        const store = transaction.objectStore('audio');
        for (const frame of [frames].flat()) store.put(withKeys(frame));
        // Without `commit`, the frames could be lost when the page is closed.
        transaction.commit();
      }),
  );

interface FrameRange {
  /** Only frames with a higher number than this are returned. */
  afterSequence?: bigint;
  limit?: number;
  backwards?: boolean;
  segmentId?: string;
}

/**
 * Returns the next stored frames of a recording in the order of their numbers. With `backwards`, returns the last
 * frames, newest first.
 */
export const readPcmFrames = (
  recordingId: string,
  { afterSequence = 0n, limit = 64, backwards, segmentId }: FrameRange = {},
): Promise<PersistedPcmFrame[]> =>
  withContinuityDatabase(async (database) => {
    const { store } = database.transaction('audio');
    const key = segmentId === undefined ? [recordingId] : [recordingId, segmentId];
    const index = store.index(
      segmentId === undefined ? 'recordingSequence' : 'recordingSegmentSequence',
    );
    const range = IDBKeyRange.bound([...key, transportKeyOf(afterSequence)], [...key, last], true);
    // Read all frames in one request. A request for each frame would take seconds on a busy page.
    if (!backwards) return index.getAll(range, limit);
    const frames: PersistedPcmFrame[] = [];
    let cursor = await index.openCursor(range, 'prev');
    while (cursor && frames.length < limit) {
      frames.push(cursor.value);
      cursor = frames.length < limit ? await cursor.continue() : null;
    }
    return frames;
  });

export const readAllPcmFrames = (recordingId: string): Promise<PersistedPcmFrame[]> =>
  connected((database) => database.getAllFromIndex('audio', 'recordingId', recordingId));

const isCovered = (
  { input }: PersistedPcmFrame,
  durable: Pick<RecordingAudioCursor, 'segmentId' | 'sequence' | 'mediaEndMs'>,
): boolean => {
  const { cursor } = input;
  if (!cursor) return false;
  return cursor.segmentId === durable.segmentId
    ? BigInt(cursor.sequence ?? 0) <= durable.sequence
    : BigInt(cursor.mediaEndMs ?? 0) <= durable.mediaEndMs;
};

/**
 * Deletes the frames that the service has stored, or all frames if `durable` is undefined. In a live-only recording,
 * deletes only frames of the segment in `durable`.
 */
export function prunePcmFrames(
  recordingId: string,
  durable?: RecordingAudioCursor,
  liveOnly = false,
): Promise<void> {
  return connected((database) =>
    !durable || liveOnly
      ? pruneByKey(database, recordingId, durable)
      : pruneCovered(database, recordingId, durable),
  );
}

async function pruneCovered(
  database: ContinuityDatabase,
  recordingId: string,
  durable: RecordingAudioCursor,
): Promise<void> {
  const transaction = database.transaction('audio', 'readwrite');
  const recording = transaction.store.index('recordingId');
  for (let frame = await recording.openCursor(recordingId); frame; frame = await frame.continue())
    if (isCovered(frame.value, durable)) await frame.delete();
  await transaction.done;
}

type FrameStore = IDBPObjectStore<Continuity, ['audio'], 'audio', 'readwrite'>;

/** Deletes the frames in one request if no other frames lie between them. */
async function deleteFrames(store: FrameStore, keys: string[]): Promise<void> {
  const [first, ...rest] = keys.toSorted();
  if (first === undefined) return;
  const range = IDBKeyRange.bound(first, rest.at(-1) ?? first);
  const isWhole = (await store.count(range)) === keys.length;
  for (const part of isWhole ? [range] : keys) unwrap(store).delete(part);
}

export const deletePcmFrames = (frames: NewPcmFrame[]): Promise<void> =>
  connected(async (database) => {
    const transaction = database.transaction('audio', 'readwrite');
    await deleteFrames(
      transaction.store,
      frames.map(({ key }) => key),
    );
    await transaction.done;
  });

/** How many frames one transaction deletes, so that a long recording doesn't need a very long transaction. */
const pruneBatch = 128;

async function pruneByKey(
  database: ContinuityDatabase,
  recordingId: string,
  durable?: RecordingAudioCursor,
): Promise<void> {
  const prefix = `${recordingId}:${durable?.segmentId}:`;
  const isNeeded = (key: string) => {
    if (!durable) return false;
    if (!key.startsWith(prefix)) throw new Error('Invalid recording audio key');
    return BigInt(key.slice(prefix.length)) > durable.sequence;
  };
  for (let deleted = pruneBatch; deleted === pruneBatch;) {
    const transaction = database.transaction('audio', 'readwrite');
    const { store } = transaction;
    const keys = durable
      ? await store
          .index('recordingSegmentSequence')
          .getAllKeys(
            IDBKeyRange.bound(
              [recordingId, durable.segmentId, ''],
              [recordingId, durable.segmentId, last],
            ),
            pruneBatch,
          )
      : await store.index('recordingId').getAllKeys(recordingId, pruneBatch);
    const firstNeeded = keys.findIndex(isNeeded);
    const covered = firstNeeded < 0 ? keys : keys.slice(0, firstNeeded);
    await deleteFrames(store, covered);
    await transaction.done;
    deleted = covered.length;
  }
}
