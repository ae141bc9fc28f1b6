/** The conference session to which a recording belongs. */
export interface ConferenceRecordingTarget {
  conference_id: number;
  conference_slug: string;
  conference_name: string;
  session_id: number;
  /** Becomes the title of the recording's moment, unless the title is blank. */
  session_title: string;
  /** The planned start in ISO 8601, like `broadcast_started_at`. */
  session_starts_at?: string;
  venue_id?: number;
  broadcast_id?: number;
  broadcast_started_at?: string;
  new_broadcast?: true;
  /** The number that the new broadcast will get within its session. */
  broadcast_sequence?: number;
}

interface RecordableConference {
  conference_id: number;
  slug: string;
  name: string;
}

/** The data that decides whether and how a session can be recorded. */
export interface RecordableSession {
  session_id: number;
  title: string;
  venue_id?: number;
  published: boolean;
  live: boolean;
  has_minutes: boolean;
  status: string;
  /** ISO 8601, like `ends_at`. */
  starts_at?: string;
  ends_at?: string;
  broadcast_count: number;
}

/** The assumed duration of a session without a planned end. */
const assumedLengthMs = 4 * 60 * 60 * 1000;

/** Returns the planned end of a session, in milliseconds since 1970. */
export const sessionEnd = ({
  starts_at = '',
  ends_at = '',
}: Pick<RecordableSession, 'starts_at' | 'ends_at'>): number =>
  Date.parse(ends_at) || Date.parse(starts_at) + assumedLengthMs;

export function isSessionRecordableNow(session: RecordableSession, now = Date.now()): boolean {
  const { published, live, has_minutes, status, starts_at = '' } = session;
  if (!published || live || has_minutes || status !== 'scheduled') return false;
  return Date.parse(starts_at) <= now && now <= sessionEnd(session);
}

export function buildConferenceRecordingTarget(
  { conference_id, slug, name }: RecordableConference,
  { session_id, title, starts_at, venue_id, broadcast_count, has_minutes }: RecordableSession,
  isNewBroadcast = false,
): ConferenceRecordingTarget {
  const target: ConferenceRecordingTarget = {
    conference_id,
    conference_slug: slug,
    conference_name: name,
    session_id,
    session_title: title,
    session_starts_at: starts_at,
    venue_id,
  };
  if (!isNewBroadcast) return target;
  const earlierBroadcasts = Math.max(broadcast_count, has_minutes ? 1 : 0);
  return { ...target, new_broadcast: true, broadcast_sequence: earlierBroadcasts + 1 };
}

export type ConferenceSessionIds = Pick<ConferenceRecordingTarget, 'conference_id' | 'session_id'>;

export const sameConferenceSession = (
  one: ConferenceSessionIds,
  other: ConferenceSessionIds,
): boolean => one.conference_id === other.conference_id && one.session_id === other.session_id;
