/*
 * Keeps one pointer under a single storage key, stamped with the time of saving. Lookups go
 * through readConferenceRecordingPointer, which deletes a malformed or outdated value as a side
 * effect, and findPointer then narrows the result to one user and one session. Because there is a
 * single slot, a save replaces whatever was there, while the two deleting functions compare the
 * owner first and so leave a valid pointer of another user alone.
 */
import { backedUpRecord } from '#base/backups.ts';
import { isRecord } from '#base/isRecord.ts';
import {
  type ConferenceRecordingTarget,
  sameConferenceSession,
} from '#models/conferences/target.ts';

/**
 * A stored reference to the conference recording in progress, so that this device can continue the recording after an
 * interruption.
 */
export interface ConferenceRecordingPointer {
  owner_id: number;
  conference_id: number;
  conference_slug: string;
  session_id: number;
  broadcast_id?: number;
  updated_at: number;
}

const lifetimeMs = 24 * 60 * 60 * 1000;

function isPointer(stored: unknown): stored is ConferenceRecordingPointer {
  if (!isRecord(stored)) return false;
  const { owner_id, conference_id, session_id, broadcast_id, conference_slug, updated_at } = stored;
  return (
    [owner_id, conference_id, session_id].every(Number.isInteger) &&
    (broadcast_id === undefined || Number.isInteger(broadcast_id)) &&
    typeof conference_slug === 'string' &&
    typeof updated_at === 'number'
  );
}

export const recordingPointerKey = 'vorlane.conference-recording-recovery.v1';

/**
 * The value passes through unchecked here; readConferenceRecordingPointer checks its shape, and so
 * can also delete what it refuses.
 */
const storedPointer = backedUpRecord(recordingPointerKey, (stored) => stored);

export function saveConferenceRecordingPointer(
  userId: number,
  { conference_id, conference_slug, session_id, broadcast_id }: ConferenceRecordingTarget,
  now = Date.now(),
): void {
  storedPointer.write({
    owner_id: userId,
    conference_id,
    conference_slug,
    session_id,
    broadcast_id,
    updated_at: now,
  });
}

export function readConferenceRecordingPointer(
  now = Date.now(),
): ConferenceRecordingPointer | undefined {
  const stored = storedPointer.read();
  if (stored === undefined) return undefined;
  if (isPointer(stored)) {
    const age = now - stored.updated_at;
    // An age of exactly 24 hours still counts. A negative age, as after the device clock was set
    // back, ends in removal too.
    if (age >= 0 && age <= lifetimeMs) return stored;
  }
  storedPointer.remove();
  return undefined;
}

function findPointer(userId: number, conferenceId: number, sessionId: number, now?: number) {
  const pointer = readConferenceRecordingPointer(now);
  const session = { conference_id: conferenceId, session_id: sessionId };
  // Without a pointer, the owner is undefined and equals no user id, so the sessions aren't
  // compared.
  return pointer?.owner_id === userId && sameConferenceSession(pointer, session)
    ? pointer
    : undefined;
}

export function clearConferenceRecordingPointer(
  userId: number,
  { conference_id, session_id }: Pick<ConferenceRecordingTarget, 'conference_id' | 'session_id'>,
): void {
  // A late call for an earlier session finds no match, so the pointer of a newer recording stays.
  if (findPointer(userId, conference_id, session_id)) storedPointer.remove();
}

/** Deletes the reference to the recording of a user whose account was deleted. */
export function forgetRecordingPointerOf(userId: number): void {
  if (readConferenceRecordingPointer()?.owner_id === userId) storedPointer.remove();
}

export const hasConferenceRecordingPointer = (
  userId: number,
  conferenceId: number,
  sessionId: number,
  now?: number,
): boolean => findPointer(userId, conferenceId, sessionId, now) !== undefined;

/**
 * Undefined can also mean that the pointer was saved without a broadcast;
 * hasConferenceRecordingPointer tells the two cases apart.
 */
export const conferenceRecordingPointerBroadcastId = (
  userId: number,
  conferenceId: number,
  sessionId: number,
  now?: number,
): number | undefined => findPointer(userId, conferenceId, sessionId, now)?.broadcast_id;
