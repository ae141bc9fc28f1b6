import type { DBSchema, IDBPDatabase } from 'idb';
import { abortableDelay } from '#base/abortable.ts';
import { openUnblocked } from '#base/openUnblocked.ts';
import { untilVisible } from '#base/untilSeen.ts';
import { isIosShell } from '#hosts/iosShell.ts';

/**
 * A captured frame that this device keeps until the service has stored it. If the sound is also on the disk as a file,
 * a live-only recording keeps only its newest frames.
 */
export interface PersistedPcmFrame {
  /** The id of the recording, the id of the segment and the frame's number in the segment, joined by colons. */
  key: string;
  recordingId: string;
  /**
   * The number of the frame in messages to the service. Unlike the number in `key`, it doesn't start again with each
   * segment.
   */
  sequence: string;
  audio: Uint8Array<ArrayBuffer>;
  /** The message by which the service identifies the frame, as JSON. */
  input: {
    generation?: string;
    cursor?: { segmentId?: string; sequence?: string; mediaEndMs?: string };
    payloadSha256?: string;
  };
  recordingStartMs: number;
  /** The number of samples in the segment up to the end of this frame. */
  sampleCount?: number;
  segmentId: string;
  /** `sequence` with leading zeros, so that the texts sort like numbers. */
  transportKey: string;
}

export interface Continuity extends DBSchema {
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

export type ContinuityDatabase = IDBPDatabase<Continuity>;
/** A frame without the fields that `withKeys` adds. */
export type NewPcmFrame = Omit<PersistedPcmFrame, 'segmentId' | 'transportKey'>;

/** Pads the number to 20 digits, the length of the largest 64-bit number. */
export const transportKeyOf = (sequence: bigint | string): string =>
  String(sequence).padStart(20, '0');

/** A text that sorts after every transport key. */
export const lastKey = '\uffff';

export const withKeys = (frame: NewPcmFrame): PersistedPcmFrame => ({
  ...frame,
  segmentId: frame.input.cursor?.segmentId ?? '',
  transportKey: transportKeyOf(frame.sequence),
});

function openContinuityDatabase(): Promise<ContinuityDatabase> {
  return openUnblocked<Continuity>('vorlane-recording-continuity', 3, {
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

/** How long an unused connection stays open, because opening the database for each frame would be slow. */
const idleLimitMs = 3000;

let shared: { opening: Promise<ContinuityDatabase>; users: number } | undefined;
let closing: ReturnType<typeof setTimeout> | undefined;

function disconnect(): void {
  shared?.opening.then(
    (database) => database.close(),
    () => {},
  );
  shared = undefined;
}

/**
 * Runs an operation on a connection that all operations share. After a failure, the next operation opens a new
 * connection.
 */
export async function connected<Result>(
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
      closing = setTimeout(disconnect, idleLimitMs);
  }
}

/** Whether the browser has dropped the connection. Phones do this while a page sleeps. */
function isTransient(failure: unknown): boolean {
  if (!(failure instanceof DOMException)) return false;
  if (failure.name === 'UnknownError')
    return /connection|transaction|suspend/i.test(failure.message);
  return failure.name === 'AbortError' || failure.name === 'InvalidStateError';
}

/** Runs an operation on the stored frames. Tries again if the browser drops the connection. */
export async function withContinuityDatabase<Result>(
  operation: (database: ContinuityDatabase) => Promise<Result>,
): Promise<Result> {
  for (let attempt = 0; ;) {
    try {
      return await connected(operation);
    } catch (failure) {
      if (!isTransient(failure)) throw failure;
      // iOS closes the databases of hidden pages.
      if (isIosShell() && document.hidden) {
        await untilVisible();
        attempt = 0;
        continue;
      }
      if (attempt === 2) throw failure;
      attempt += 1;
      await abortableDelay(attempt * 150);
    }
  }
}
