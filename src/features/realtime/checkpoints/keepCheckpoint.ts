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
interface ActiveSession {
  key: string;
  /** The checkpoint that the database contains. */
  stored?: ConferenceRealtimeCheckpoint;
  /** The newest checkpoint, until it is being written to the database. */
  unwritten?: ConferenceRealtimeCheckpoint;
}

const writeDelayMs = 500;

let active: ActiveSession | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
let runningWrite: Promise<void> | undefined;

function replaceActive(next?: ActiveSession): void {
  clearTimeout(timer);
  timer = undefined;
  active = next;
}

onSessionReset(() => replaceActive());

async function write(): Promise<void> {
  timer = undefined;
  const session = active;
  const checkpoint = session?.unwritten;
  if (!checkpoint) return;
  session.unwritten = undefined;
  await writeCheckpoint(session.key, checkpoint);
  if (active === session) noteWritten(session, checkpoint);
}

/** Updates the copy in local storage, because the database now contains more lines. */
function noteWritten(session: ActiveSession, written: ConferenceRealtimeCheckpoint): void {
  session.stored = written;
  const { unwritten } = session;
  const newest = unwritten?.sessionId === written.sessionId ? unwritten : written;
  writeCheckpointCopy(newest, written.responseSequence);
}

/**
 * Writes one checkpoint at a time. If several checkpoints are saved during a write, only the last one is written
 * afterwards.
 */
function scheduleWrite(delay: number): void {
  if (runningWrite || (timer !== undefined && delay > 0)) return;
  clearTimeout(timer);
  const begin = () => {
    runningWrite = write()
      .catch(() => {})
      .finally(() => {
        runningWrite = undefined;
        if (active?.unwritten) scheduleWrite(writeDelayMs);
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
  if (active?.key !== key) replaceActive({ key });
  active!.unwritten = checkpoint;
  const stored = active?.stored?.sessionId === sessionId ? active.stored : undefined;
  writeCheckpointCopy(checkpoint, stored?.responseSequence ?? '0');
  scheduleWrite(immediate ? 0 : writeDelayMs);
}

/** Notes the stored checkpoint with which a recording begins. */
export function noteStoredCheckpoint(key: string, stored?: ConferenceRealtimeCheckpoint): void {
  if (active?.key !== key) replaceActive({ key, stored });
}

/** Deletes the checkpoints of a session, including the one from before its broadcast was opened. */
export async function deleteConferenceRealtimeCheckpoint(
  ownerId: number,
  target: ConferenceRecordingTarget,
): Promise<void> {
  const keys = [target, { ...target, broadcast_id: undefined }].map((each) =>
    conferenceCheckpointKey(ownerId, each),
  );
  if (active && keys.includes(active.key)) replaceActive();
  removeCheckpointCopy(ownerId, target);
  await runningWrite;
  await Promise.all(keys.map((key) => removeCheckpoint(key).catch(() => {})));
}

/** Deletes all checkpoints of a user whose account was deleted. */
export async function deleteCheckpointsOf(ownerId: number): Promise<void> {
  await runningWrite;
  removeCheckpointCopyOf(ownerId);
  await removeCheckpointsOf(ownerId);
}
