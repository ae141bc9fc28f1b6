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

/** For how long the service keeps a transcription session open for its device. */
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
  // The recording may have begun before its broadcast was opened.
  const { broadcast_id, ...session } = target;
  return broadcast_id === undefined ? undefined : readStored(ownerId, session, now);
}

/** What this device still knows of the recording of a conference session. */
export async function loadConferenceRealtimeCheckpoint(
  ownerId: number,
  target: ConferenceRecordingTarget,
  now = Date.now(),
): Promise<LoadedConferenceCheckpoint | undefined> {
  const copy = readCheckpointCopy(ownerId, target, now);
  const newest = await readStored(ownerId, target, now);
  // The copy is newer: what the database holds of another session is over.
  const stored = copy && newest?.sessionId !== copy.sessionId ? undefined : newest;
  const known = copy ?? stored;
  if (!known) return undefined;
  noteStoredCheckpoint(conferenceCheckpointKey(ownerId, target), stored);
  return {
    ...emptyCheckpointContent,
    ...stored,
    ...known,
    target,
    responseSequence: stored?.responseSequence ?? '0',
    resumeSameSession: now - known.updatedAt <= sameSessionMs,
  };
}
