import { type DBSchema, type IDBPDatabase, openDB, unwrap } from 'idb';
import { abortableDelay } from '#base/abortable.ts';
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import { isIosShell } from '../ios/iosShell.ts';

/** A captured frame as this device keeps it until the service holds it. */
export interface PersistedPcmFrame {
  /** Recording, segment and place in the segment, joined by colons. */
  key: string;
  recordingId: string;
  /** The number of the frame on the connection to the service. */
  sequence: string;
  audio: Uint8Array<ArrayBuffer>;
  /** The identity of the frame as JSON. */
  input: {
    generation?: string;
    cursor?: { segmentId?: string; sequence?: string; mediaEndMs?: string };
    payloadSha256?: string;
  };
  recordingStartMs: number;
  /** The samples of the segment up to the end of this frame. */
  sampleCount?: number;
  segmentId: string;
  /** `sequence` with leading zeros, so that texts sort like numbers. */
  transportKey: string;
}

interface Continuity extends DBSchema {
  audio: {
    key: string;
    value: PersistedPcmFrame;
    indexes: {
      recordingId: string;
      recordingSequence: [string, string];
      recordingSegmentSequence: [string, string, string];
    };
  };
}

type ContinuityDatabase = IDBPDatabase<Continuity>;
/** A frame before its keys are made. */
export type NewPcmFrame = Omit<PersistedPcmFrame, 'segmentId' | 'transportKey'>;

/** As many digits as the highest number of 64 bits has. */
const transportKeyOf = (sequence: bigint | string): string => String(sequence).padStart(20, '0');

const withKeys = (frame: NewPcmFrame): PersistedPcmFrame => ({
  ...frame,
  segmentId: frame.input.cursor?.segmentId ?? '',
  transportKey: transportKeyOf(frame.sequence),
});

/** Sorts after every key. */
const last = '\uffff';

function openContinuityDatabase(): Promise<ContinuityDatabase> {
  return openDB<Continuity>('vorlane-recording-continuity', 3, {
    async upgrade(database, _from, _to, transaction) {
      const audio = database.objectStoreNames.contains('audio')
        ? transaction.objectStore('audio')
        : database.createObjectStore('audio', { keyPath: 'key' });
      const indexes = {
        recordingId: 'recordingId',
        recordingSequence: ['recordingId', 'transportKey'],
        recordingSegmentSequence: ['recordingId', 'segmentId', 'transportKey'],
      } as const;
      for (const [name, keyPath] of Object.entries(indexes)) {
        const index = name as keyof typeof indexes;
        if (!audio.indexNames.contains(index))
          audio.createIndex(index, keyPath as string | string[]);
      }
      for (let frame = await audio.openCursor(); frame; frame = await frame.continue())
        await frame.update(withKeys(frame.value));
    },
    blocking: disconnect,
    terminated: disconnect,
  });
}

/** In milliseconds. Frames come five times a second, and to open a database costs more than to write them. */
const idleLimit = 3000;

let shared: { opening: Promise<ContinuityDatabase>; users: number } | undefined;
let closing: ReturnType<typeof setTimeout> | undefined;

function disconnect(): void {
  shared?.opening.then(
    (database) => database.close(),
    () => {},
  );
  shared = undefined;
}

/** All operations share a connection, which does not outlast them for long. After a failure the next one is new. */
async function connected<Result>(
  operation: (database: ContinuityDatabase) => Promise<Result>,
): Promise<Result> {
  clearTimeout(closing);
  const connection = (shared ??= { opening: openContinuityDatabase(), users: 0 });
  connection.users += 1;
  try {
    return await operation(await connection.opening);
  } catch (failure) {
    if (shared === connection) disconnect();
    throw failure;
  } finally {
    connection.users -= 1;
    if (shared === connection && connection.users === 0)
      closing = setTimeout(disconnect, idleLimit);
  }
}

/** Whether the browser dropped the connection, as phones do with pages that sleep. */
function isTransient(failure: unknown): boolean {
  if (!(failure instanceof DOMException)) return false;
  if (failure.name === 'UnknownError')
    return /connection|transaction|suspend/i.test(failure.message);
  return failure.name === 'AbortError' || failure.name === 'InvalidStateError';
}

/** On iOS, where hidden pages lose their databases: until the page can be seen again. */
async function waitUntilVisibleOnIos(): Promise<void> {
  if (!isIosShell()) return;
  while (document.hidden)
    await new Promise((resolve) => {
      document.addEventListener('visibilitychange', resolve, { once: true });
    });
}

/** Works on the stored frames, and again when the browser drops the connection. */
export async function withContinuityDatabase<Result>(
  operation: (database: ContinuityDatabase) => Promise<Result>,
): Promise<Result> {
  for (let attempt = 0; ;) {
    try {
      return await connected(operation);
    } catch (failure) {
      if (!isTransient(failure)) throw failure;
      if (isIosShell() && document.hidden) {
        await waitUntilVisibleOnIos();
        attempt = 0;
        continue;
      }
      if (attempt === 2) throw failure;
      attempt += 1;
      await abortableDelay(attempt * 150);
    }
  }
}

/** Resolves once all of the frames are on the disk. */
export const putPcmFrames = (frames: NewPcmFrame | NewPcmFrame[]): Promise<void> =>
  withContinuityDatabase(
    (database) =>
      new Promise((resolve, reject) => {
        // What idb hands out it keeps in mind, and frames come five times a second, for hours: they do without.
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
        // Without this it would wait for the answers, which a page that goes away does not hear any more.
        transaction.commit();
      }),
  );

interface FrameRange {
  /** The number of the last frame that is not asked for. */
  afterSequence?: bigint;
  limit?: number;
  backwards?: boolean;
  segmentId?: string;
}

/** The next stored frames of a recording in the order of their numbers, or the last ones backwards. */
export const readPcmFrames = (
  recordingId: string,
  { afterSequence = 0n, limit = 64, backwards, segmentId }: FrameRange = {},
): Promise<PersistedPcmFrame[]> =>
  withContinuityDatabase(async (database) => {
    const { store } = database.transaction('audio');
    const place = segmentId === undefined ? [recordingId] : [recordingId, segmentId];
    const index = store.index(
      segmentId === undefined ? 'recordingSequence' : 'recordingSegmentSequence',
    );
    const range = IDBKeyRange.bound(
      [...place, transportKeyOf(afterSequence)],
      [...place, last],
      true,
    );
    // In one step: a busy page would take seconds for a step for each frame, in which nothing can be written.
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

/** Deletes what the service holds; of a live-only recording, only in the segment that it holds now. */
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

/** So that no transaction grows with the length of the recording. */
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
    const kept = keys.findIndex(isNeeded);
    const covered = kept < 0 ? keys : keys.slice(0, kept);
    for (const key of covered) unwrap(store).delete(key);
    await transaction.done;
    deleted = covered.length;
  }
}
