/** The session of a public conference that a recording belongs to. */
export interface ConferenceRecordingTarget {
  conference_id: number;
  conference_slug: string;
  conference_name: string;
  session_id: number;
  /** The title of the recording's moment, unless it is blank. */
  session_title: string;
  venue_id?: number;
  broadcast_id?: number;
  new_broadcast?: true;
  /** The number that the broadcast will carry. */
  broadcast_sequence?: number;
}

interface RecordableConference {
  conference_id: number;
  slug: string;
  name: string;
}

/** What recording asks about a session of a conference. */
export interface RecordableSession {
  session_id: number;
  title: string;
  venue_id?: number;
  published: boolean;
  live: boolean;
  has_minutes: boolean;
  status: string;
  /** ISO 8601, as is the end. */
  starts_at?: string;
  ends_at?: string;
  broadcast_count: number;
}

/** How long a session counts as running that does not tell its end. */
const assumedLength = 4 * 60 * 60 * 1000;

export function isSessionRecordableNow(
  { published, live, has_minutes, status, starts_at = '', ends_at = '' }: RecordableSession,
  now = Date.now(),
): boolean {
  if (!published || live || has_minutes || status !== 'scheduled') return false;
  const start = Date.parse(starts_at);
  const end = Date.parse(ends_at) || start + assumedLength;
  return start <= now && now <= end;
}

export function buildConferenceRecordingTarget(
  { conference_id, slug, name }: RecordableConference,
  { session_id, title, venue_id, broadcast_count, has_minutes }: RecordableSession,
  isNewBroadcast = false,
): ConferenceRecordingTarget {
  const target: ConferenceRecordingTarget = {
    conference_id,
    conference_slug: slug,
    conference_name: name,
    session_id,
    session_title: title,
    venue_id,
  };
  if (!isNewBroadcast) return target;
  const earlierBroadcasts = Math.max(broadcast_count, has_minutes ? 1 : 0);
  return { ...target, new_broadcast: true, broadcast_sequence: earlierBroadcasts + 1 };
}

/** Names a session, in a target as elsewhere. */
export type ConferenceSessionIds = Pick<ConferenceRecordingTarget, 'conference_id' | 'session_id'>;

export const sameConferenceSession = (
  one: ConferenceSessionIds,
  other: ConferenceSessionIds,
): boolean => one.conference_id === other.conference_id && one.session_id === other.session_id;
