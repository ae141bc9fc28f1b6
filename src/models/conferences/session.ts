import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ConferenceSession,
  type ConferenceSessionList,
  type ConferenceSessionSpeaker,
  ConferenceSessionStatus as ConferenceSessionStatusEnum,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

export interface ConferenceSessionSpeakerRecord {
  name: string;
  affiliation?: string;
  title?: string;
  /** The same in every session of the conference. */
  speaker_id?: string;
}

/** A talk, panel or other item in the programme of a conference. */
export interface ConferenceSessionRecord {
  session_id: number;
  conference_id: number;
  title: string;
  description: string;
  track?: string;
  room?: string;
  venue_id?: number;
  speakers: ConferenceSessionSpeakerRecord[];
  /** ISO 8601, like `ends_at`. */
  starts_at: string;
  ends_at?: string;
  time_zone?: string;
  status: WordOf<typeof ConferenceSessionStatusEnum>;
  published: boolean;
  /** Whether the session is being broadcast now. */
  live: boolean;
  has_minutes: boolean;
  broadcast_count: number;
  etag: string;
}

const parseSpeaker = (speaker: ConferenceSessionSpeaker): ConferenceSessionSpeakerRecord => ({
  name: speaker.name,
  affiliation: speaker.affiliation || undefined,
  title: speaker.title || undefined,
  speaker_id: speaker.speakerId || undefined,
});

export const parseConferenceSession = (session: ConferenceSession): ConferenceSessionRecord => ({
  session_id: toSafeInteger(session.sessionId, 'id'),
  conference_id: toSafeInteger(session.conferenceId, 'id'),
  title: session.title,
  description: session.description,
  track: session.track || undefined,
  room: session.room || undefined,
  venue_id: session.venueId === undefined ? undefined : toSafeInteger(session.venueId, 'id'),
  speakers: session.speakers.map(parseSpeaker),
  starts_at: requirePart(timestampToIso(session.startsAt), 'session.starts_at'),
  ends_at: timestampToIso(session.endsAt),
  time_zone: session.timeZone || undefined,
  status: enumWord(ConferenceSessionStatusEnum, session.status) ?? 'scheduled',
  published: session.published,
  live: session.live,
  has_minutes: session.hasMinutes,
  broadcast_count: session.broadcastCount,
  etag: session.etag,
});

/** Reads a page of sessions. The audience and the organizers get the same kind of response. */
export const parseSessionList = ({ sessions: list }: { sessions?: ConferenceSessionList }) =>
  toCursorPage((list?.sessions ?? []).map(parseConferenceSession), list?.pageInfo);
