import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

export type StartAvailability = 'unavailable' | 'resume' | 'another' | 'first';

type Session = Pick<
  ConferenceSessionRecord,
  'published' | 'status' | 'live' | 'has_minutes' | 'broadcast_count'
>;

/** Returns whether the organizer can start the first broadcast of a session, resume one, or start another. */
export function sessionStartAvailability(
  conference: Pick<ConferenceRecord, 'status'>,
  session: Session,
  resumable = false,
): StartAvailability {
  const { published, status, live, has_minutes, broadcast_count } = session;
  if (conference.status !== 'published' || !published || status !== 'scheduled')
    return 'unavailable';
  if (live || resumable) return 'resume';
  return has_minutes || broadcast_count > 0 ? 'another' : 'first';
}
