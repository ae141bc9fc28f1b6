import { isRecord } from '#base/isRecord.ts';
import type {
  ConferenceRecordingTarget,
  ConferenceSessionIds,
} from '#models/conferences/target.ts';
import { ownParts, userRecord } from '#transport/session/userStorage.ts';

/** The service was asked for a new broadcast, and has not answered: it may be on the air, although nobody sends. */
export interface UnansweredStart extends ConferenceSessionIds {
  /** Under the same key the service gives the same broadcast. */
  key: string;
  broadcast_sequence?: number;
  askedAtMs: number;
}

const parse = (stored: unknown): UnansweredStart | undefined =>
  isRecord(stored) && stored.key ? (stored as unknown as UnansweredStart) : undefined;

/** The last one of a session. */
export const unansweredStart = ({ conference_id, session_id }: ConferenceSessionIds) =>
  userRecord('unansweredStarts', parse, { part: `${conference_id}:${session_id}` });

export const unansweredStarts = (userId: number): UnansweredStart[] =>
  ownParts('unansweredStarts', userId).flatMap(
    (part) => userRecord('unansweredStarts', parse, { userId, part }).read() ?? [],
  );

/** Held by the window that begins a broadcast of the session, or takes one back. */
export const startLock = ({ conference_id, session_id }: ConferenceSessionIds): string =>
  `vorlane-broadcast-start:${conference_id}:${session_id}`;

/** The key under which the service may have opened the broadcast for this device already. */
export function keyOfUnanswered(wanted: ConferenceRecordingTarget): string | undefined {
  if (wanted.broadcast_id !== undefined) return undefined;
  const start = unansweredStart(wanted).read();
  return start?.broadcast_sequence === wanted.broadcast_sequence ? start?.key : undefined;
}
