/*
 * Turns the schema's conference and session messages into plain records. Ids pass through
 * toSafeInteger, enum numbers become words and timestamps ISO strings, so users of the records
 * need not handle the message types.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type Conference,
  ConferenceStatus as ConferenceStatusEnum,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  type ConferenceSession,
  ConferenceSessionStatus as ConferenceSessionStatusEnum,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

export interface ConferenceRecord {
  conference_id: number;
  /** Names the conference in every public address. */
  slug: string;
  name: string;
  status: WordOf<typeof ConferenceStatusEnum>;
}

export interface ConferenceSessionRecord {
  session_id: number;
  title: string;
  /** Where it takes place. */
  venue_id?: number;
  status: WordOf<typeof ConferenceSessionStatusEnum>;
  published: boolean;
  /** Somebody broadcasts it now. */
  live: boolean;
  has_minutes: boolean;
  starts_at?: string;
  ends_at?: string;
  /**
   * Sets the number of a new broadcast in buildConferenceRecordingTarget: 2 here leads to 3. A
   * session with minutes counts as having at least one, so 0 with minutes leads to 2.
   */
  broadcast_count: number;
}

/**
 * A status without a word in the enum is taken for 'draft'.
 */
export const parseConference = ({
  conferenceId,
  slug,
  name,
  status,
}: Conference): ConferenceRecord => ({
  conference_id: toSafeInteger(conferenceId, 'conference_id'),
  slug,
  name,
  status: enumWord(ConferenceStatusEnum, status) ?? 'draft',
});

/**
 * An unknown status becomes 'ended', and isSessionRecordableNow then refuses the session, since it
 * wants 'scheduled'. The venue is compared with undefined, not tested for truth, so an id of 0
 * would be converted too.
 */
export const parseConferenceSession = (session: ConferenceSession): ConferenceSessionRecord => ({
  session_id: toSafeInteger(session.sessionId, 'session_id'),
  title: session.title,
  venue_id: session.venueId === undefined ? undefined : toSafeInteger(session.venueId, 'venue_id'),
  status: enumWord(ConferenceSessionStatusEnum, session.status) ?? 'ended',
  published: session.published,
  live: session.live,
  has_minutes: session.hasMinutes,
  starts_at: timestampToIso(session.startsAt),
  ends_at: timestampToIso(session.endsAt),
  broadcast_count: session.broadcastCount,
});
