/*
 * Chooses the one session that stands for a venue: the schedule's choice if it has one, otherwise
 * the session with the latest start.
 */
import { classifyConferenceSchedule, type ScheduledSession } from './schedule.ts';

export type VenueStatus<Session> =
  | { kind: 'live' | 'next' | 'ended'; session: Session }
  | { kind: 'empty'; session: null };

/** Returns the current status of a venue, according to the sessions there. */
export function conferenceVenueStatus<Session extends ScheduledSession>(
  sessions: readonly Session[],
  now?: number,
): VenueStatus<Session> {
  const [first] = sessions;
  if (!first) return { kind: 'empty', session: null };
  const schedule = classifyConferenceSchedule(sessions, now);
  if (schedule.kind !== 'none') return schedule;
  // A missing start parses to NaN, and no comparison with NaN is true, so it never replaces
  // another session.
  const last = sessions.reduce((latest, session) =>
    Date.parse(session.starts_at ?? '') > Date.parse(latest.starts_at ?? '') ? session : latest,
  );
  return { kind: 'ended', session: last };
}
