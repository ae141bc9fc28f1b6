import type { DBSchema } from 'idb';
import { createDatabase } from '#base/database.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { ConferenceRealtimeCheckpoint } from './conferenceCheckpoint.ts';

type Lines = readonly LiveTranscriptSegment[];

interface StoredPart {
  key: string;
  lines: Lines;
}

interface StoredCheckpoint {
  key: string;
  /** Contains only the newest transcript lines. Earlier lines are stored in separate parts. */
  checkpoint: ConferenceRealtimeCheckpoint;
  parts?: number;
}

interface Checkpoints extends DBSchema {
  checkpoints: { key: string; value: StoredCheckpoint | StoredPart };
}

const database = createDatabase<Checkpoints>({
  name: 'vorlane-conference-realtime-recovery',
  version: 1,
  upgrade: (stores) => void stores.createObjectStore('checkpoints', { keyPath: 'key' }),
});

export const conferenceCheckpointKey = (
  ownerId: number,
  { conference_id, session_id, broadcast_id }: ConferenceRecordingTarget,
): string =>
  [ownerId, conference_id, session_id, broadcast_id].filter((id) => id !== undefined).join(':');

/** The number of transcript lines in a part. A full part isn't written again with every new word. */
const partLength = 100;

const partKey = (key: string, part: number): string => `${key}#${part}`;

/** The parts that this page has written. Only parts that have changed since are written again. */
let written: { key?: string; parts: Lines[] } = { parts: [] };

function forgetWrittenParts(): void {
  written = { parts: [] };
}

export const readCheckpoint = (key: string): Promise<unknown> => {
  // Another page may have changed the parts in the database.
  forgetWrittenParts();
  return database.read(['checkpoints'], async (stores) => {
    const store = stores.objectStore('checkpoints');
    const { checkpoint, parts = 0 } = ((await store.get(key)) ?? {}) as Partial<StoredCheckpoint>;
    if (!checkpoint || parts === 0) return checkpoint;
    const keys = Array.from({ length: parts }, (_, part) => partKey(key, part));
    const stored = await Promise.all(keys.map((each) => store.get(each)));
    // Another window may have deleted a part, so use the lines of all parts that are left.
    const lines = (stored as (StoredPart | undefined)[]).flatMap((part) => part?.lines ?? []);
    const segments = [...lines, ...checkpoint.segments];
    return { ...checkpoint, segments };
  });
};

export async function writeCheckpoint(
  key: string,
  checkpoint: ConferenceRealtimeCheckpoint,
): Promise<void> {
  const { segments } = checkpoint;
  const parts = Array.from({ length: Math.floor(segments.length / partLength) }, (_, part) =>
    segments.slice(part * partLength, (part + 1) * partLength),
  );
  const before = written.key === key ? written.parts : [];
  const changed = parts
    .map((lines, part) => ({ key: partKey(key, part), lines }))
    .filter(({ lines }, part) => lines.some((line, index) => line !== before[part]?.[index]));
  const newest = { ...checkpoint, segments: segments.slice(parts.length * partLength) };
  await database.put('checkpoints', ...changed, { key, checkpoint: newest, parts: parts.length });
  written = { key, parts };
}

const removeRange = (from: string, to: string): Promise<void> => {
  forgetWrittenParts();
  return database.write(['checkpoints'], (stores) =>
    stores.objectStore('checkpoints').delete(IDBKeyRange.bound(from, to)),
  );
};

export const removeCheckpointsOf = (ownerId: number): Promise<void> =>
  removeRange(`${ownerId}:`, `${ownerId}:\uffff`);

/** Deletes the checkpoint and its parts, whose keys sort directly after its own. */
export const removeCheckpoint = (key: string): Promise<void> => removeRange(key, `${key}#\uffff`);
