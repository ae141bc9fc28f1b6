import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { readCheckpointCopy } from './checkpointCopy.ts';
import { conferenceCheckpointKey, readCheckpoint, removeCheckpoint } from './checkpointDatabase.ts';
import {
  type ConferenceRealtimeCheckpoint,
  emptyCheckpointContent,
  isValidConferenceCheckpoint,
  type LoadedConferenceCheckpoint,
} from './conferenceCheckpoint.ts';
import { noteStoredCheckpoint } from './keepCheckpoint.ts';

/** How long the service keeps a transcription session open after the connection was lost. */
const sameSessionMs = 120_000;

async function readStored(
  ownerId: number,
  target: ConferenceRecordingTarget,
  now: number,
): Promise<ConferenceRealtimeCheckpoint | undefined> {
  const key = conferenceCheckpointKey(ownerId, target);
  const stored = await readCheckpoint(key).catch(() => undefined);
  if (isValidConferenceCheckpoint(stored, ownerId, target, now)) return stored;
  if (stored) await removeCheckpoint(key).catch(() => {});
  // If the recording began before its broadcast was opened, its checkpoint has no broadcast.
  const { broadcast_id, ...session } = target;
  return broadcast_id === undefined ? undefined : readStored(ownerId, session, now);
}

/** Returns the checkpoint of a conference session, or undefined if there is none. */
export async function loadConferenceRealtimeCheckpoint(
  ownerId: number,
  target: ConferenceRecordingTarget,
  now = Date.now(),
): Promise<LoadedConferenceCheckpoint | undefined> {
  const copy = readCheckpointCopy(ownerId, target, now);
  const newest = await readStored(ownerId, target, now);
  // If the database contains another transcription session, ignore it, because the copy in local storage is newer.
  const stored = copy && newest?.sessionId !== copy.sessionId ? undefined : newest;
  const base = copy ?? stored;
  if (!base) return undefined;
  noteStoredCheckpoint(conferenceCheckpointKey(ownerId, target), stored);
  return {
    ...emptyCheckpointContent,
    ...stored,
    ...base,
    target,
    responseSequence: stored?.responseSequence ?? '0',
    resumeSameSession: now - base.updatedAt <= sameSessionMs,
  };
}
