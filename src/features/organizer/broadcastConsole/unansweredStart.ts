import { isRecord } from '#base/isRecord.ts';
import type {
  ConferenceRecordingTarget,
  ConferenceSessionIds,
} from '#models/conferences/target.ts';
import { ownParts, userRecord } from '#transport/session/userStorage.ts';

/**
 * A request for a new broadcast that got no response. The service may have opened the broadcast although no device
 * sends it.
 */
export interface UnansweredStart extends ConferenceSessionIds {
  /** The idempotency key of the request. The service returns the same broadcast for the same key. */
  key: string;
  broadcast_sequence?: number;
  askedAtMs: number;
}

const parse = (stored: unknown): UnansweredStart | undefined =>
  isRecord(stored) && stored.key ? (stored as unknown as UnansweredStart) : undefined;

/** Returns the storage for the session's last request that got no response. */
export const unansweredStart = ({ conference_id, session_id }: ConferenceSessionIds) =>
  userRecord('unansweredStarts', parse, { part: `${conference_id}:${session_id}` });

export const unansweredStarts = (userId: number): UnansweredStart[] =>
  ownParts('unansweredStarts', userId).flatMap(
    (part) => userRecord('unansweredStarts', parse, { userId, part }).read() ?? [],
  );

/** Returns the name of the lock that prevents two windows from starting a broadcast of the session at the same time. */
export const startLock = ({ conference_id, session_id }: ConferenceSessionIds): string =>
  `vorlane-broadcast-start:${conference_id}:${session_id}`;

/** Returns the key of an earlier request for the same broadcast that got no response. */
export function keyOfUnanswered(target: ConferenceRecordingTarget): string | undefined {
  if (target.broadcast_id !== undefined) return undefined;
  const start = unansweredStart(target).read();
  return start?.broadcast_sequence === target.broadcast_sequence ? start?.key : undefined;
}
