import { unwrap } from 'idb';
import {
  connected,
  lastKey,
  type NewPcmFrame,
  type PersistedPcmFrame,
  transportKeyOf,
  withContinuityDatabase,
  withKeys,
} from './continuityDatabase.ts';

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
    const range = IDBKeyRange.bound(
      [...key, transportKeyOf(afterSequence)],
      [...key, lastKey],
      true,
    );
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
