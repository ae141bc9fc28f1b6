import type { DBSchema, IDBPDatabase } from 'idb';
import { openUnblocked } from '#base/database.ts';
import { abortableDelay } from '#base/abortable.ts';
import { isIosShell } from '#hosts/iosShell.ts';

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
/** A frame before its keys are made. */
export type NewPcmFrame = Omit<PersistedPcmFrame, 'segmentId' | 'transportKey'>;

/** As many digits as the highest number of 64 bits has. */
export const transportKeyOf = (sequence: bigint | string): string =>
  String(sequence).padStart(20, '0');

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

/** Frames come five times a second, and to open a database costs more than to write them. */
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

/** All operations share a connection, which does not outlast them for long. After a failure the next one is new. */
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
