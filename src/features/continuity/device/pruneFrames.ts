import { type IDBPObjectStore, unwrap } from 'idb';
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  connected,
  type Continuity,
  lastKey,
  type NewPcmFrame,
  type PersistedPcmFrame,
} from './continuityDatabase.ts';

/**
 * Deletes the frames that the service has stored, or all frames if `durable` is undefined. In a live-only recording,
 * deletes only frames of the segment in `durable`.
 */
export function prunePcmFrames(
  recordingId: string,
  durable?: RecordingAudioCursor,
  liveOnly = false,
): Promise<void> {
  if (!durable) return deleteAll(recordingId);
  return liveOnly
    ? deleteCoveredOfSegment(recordingId, durable)
    : deleteCovered(recordingId, durable);
}

const deleteAll = (recordingId: string): Promise<void> =>
  deleteWhile('recordingId', IDBKeyRange.only(recordingId), () => true);

function deleteCoveredOfSegment(
  recordingId: string,
  { segmentId, sequence }: RecordingAudioCursor,
): Promise<void> {
  const prefix = `${recordingId}:${segmentId}:`;
  const segment = [recordingId, segmentId];
  return deleteWhile(
    'recordingSegmentSequence',
    IDBKeyRange.bound(segment, [...segment, lastKey]),
    (key) => {
      if (!key.startsWith(prefix)) throw new Error('Invalid recording audio key');
      return BigInt(key.slice(prefix.length)) <= sequence;
    },
  );
}

/** Deletes the frames up to a position, in all segments. */
const deleteCovered = (recordingId: string, durable: RecordingAudioCursor): Promise<void> =>
  connected(async (database) => {
    const transaction = database.transaction('audio', 'readwrite');
    const frames = transaction.store.index('recordingId');
    for (let frame = await frames.openCursor(recordingId); frame; frame = await frame.continue())
      if (isCovered(frame.value, durable)) await frame.delete();
    await transaction.done;
  });

function isCovered({ input }: PersistedPcmFrame, durable: RecordingAudioCursor): boolean {
  const { cursor } = input;
  if (!cursor) return false;
  return cursor.segmentId === durable.segmentId
    ? BigInt(cursor.sequence ?? 0) <= durable.sequence
    : BigInt(cursor.mediaEndMs ?? 0) <= durable.mediaEndMs;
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
const batchSize = 128;

/** Deletes the frames of an index range in their order, up to the first frame whose key doesn't pass the test. */
const deleteWhile = (
  indexName: 'recordingId' | 'recordingSegmentSequence',
  range: IDBKeyRange,
  passes: (key: string) => boolean,
): Promise<void> =>
  connected(async (database) => {
    for (let deleted = batchSize; deleted === batchSize;) {
      const transaction = database.transaction('audio', 'readwrite');
      const keys = await transaction.store.index(indexName).getAllKeys(range, batchSize);
      const firstNeeded = keys.findIndex((key) => !passes(key));
      const covered = firstNeeded < 0 ? keys : keys.slice(0, firstNeeded);
      await deleteFrames(transaction.store, covered);
      await transaction.done;
      deleted = covered.length;
    }
  });

type FrameStore = IDBPObjectStore<Continuity, ['audio'], 'audio', 'readwrite'>;

/** Deletes the frames in one request if no other frames lie between them. */
async function deleteFrames(store: FrameStore, keys: string[]): Promise<void> {
  const [first, ...rest] = keys.toSorted();
  if (first === undefined) return;
  const range = IDBKeyRange.bound(first, rest.at(-1) ?? first);
  const isWhole = (await store.count(range)) === keys.length;
  for (const part of isWhole ? [range] : keys) unwrap(store).delete(part);
}
