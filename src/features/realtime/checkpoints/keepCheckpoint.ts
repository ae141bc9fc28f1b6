import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import {
  removeCheckpointCopy,
  removeCheckpointCopyOf,
  writeCheckpointCopy,
} from './checkpointCopy.ts';
import {
  conferenceCheckpointKey,
  removeCheckpoint,
  removeCheckpointsOf,
  writeCheckpoint,
} from './checkpointDatabase.ts';
import {
  type ConferenceRealtimeCheckpoint,
  isValidConferenceCheckpoint,
} from './conferenceCheckpoint.ts';

/** The conference session whose checkpoint is kept up to date. */
interface Kept {
  key: string;
  /** The checkpoint that the database contains. */
  stored?: ConferenceRealtimeCheckpoint;
  latest?: ConferenceRealtimeCheckpoint;
  isWritten?: boolean;
}

const writeDelayMs = 500;

let kept: Kept | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
let writing: Promise<void> | undefined;

function keep(next?: Kept): void {
  clearTimeout(timer);
  timer = undefined;
  kept = next;
}

onSessionReset(() => keep());

async function write(): Promise<void> {
  timer = undefined;
  const own = kept;
  const checkpoint = own?.latest;
  if (!own || !checkpoint || own.isWritten) return;
  own.isWritten = true;
  await writeCheckpoint(own.key, checkpoint);
  if (kept !== own) return;
  own.stored = checkpoint;
  const newest = own.latest?.sessionId === checkpoint.sessionId ? own.latest : checkpoint;
  writeCheckpointCopy(newest, checkpoint.responseSequence);
}

/**
 * Writes one checkpoint at a time. If several checkpoints are saved during a write, only the last one is written
 * afterwards.
 */
function scheduleWrite(delay: number): void {
  if (writing || (timer !== undefined && delay > 0)) return;
  clearTimeout(timer);
  const begin = () => {
    writing = write()
      .catch(() => {})
      .finally(() => {
        writing = undefined;
        if (kept?.latest && !kept.isWritten) scheduleWrite(writeDelayMs);
      });
  };
  if (delay > 0) timer = setTimeout(begin, delay);
  else begin();
}

export function saveConferenceCheckpoint(
  checkpoint: ConferenceRealtimeCheckpoint,
  immediate = false,
): void {
  const { ownerId, target, updatedAt, sessionId } = checkpoint;
  if (!isValidConferenceCheckpoint(checkpoint, ownerId, target, updatedAt)) return;
  const key = conferenceCheckpointKey(ownerId, target);
  if (kept?.key !== key) keep({ key });
  Object.assign(kept!, { latest: checkpoint, isWritten: false });
  const stored = kept?.stored?.sessionId === sessionId ? kept.stored : undefined;
  writeCheckpointCopy(checkpoint, stored?.responseSequence ?? '0');
  scheduleWrite(immediate ? 0 : writeDelayMs);
}

/** Notes the stored checkpoint with which a recording begins. */
export function noteStoredCheckpoint(key: string, stored?: ConferenceRealtimeCheckpoint): void {
  if (kept?.key !== key) keep({ key, stored });
}

/** Deletes the checkpoints of a session, including the one from before its broadcast was opened. */
export async function deleteConferenceRealtimeCheckpoint(
  ownerId: number,
  target: ConferenceRecordingTarget,
): Promise<void> {
  const keys = [target, { ...target, broadcast_id: undefined }].map((each) =>
    conferenceCheckpointKey(ownerId, each),
  );
  if (kept && keys.includes(kept.key)) keep();
  removeCheckpointCopy(ownerId, target);
  await writing;
  await Promise.all(keys.map((key) => removeCheckpoint(key).catch(() => {})));
}

/** Deletes all checkpoints of a user whose account was deleted. */
export async function deleteCheckpointsOf(ownerId: number): Promise<void> {
  await writing;
  removeCheckpointCopyOf(ownerId);
  await removeCheckpointsOf(ownerId);
}
