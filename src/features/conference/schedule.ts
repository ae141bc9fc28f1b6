import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { sessionEnd } from '#models/conferences/target.ts';

/** The fields that determine whether a session is upcoming, live or over. */
export type ScheduledSession = Pick<
  ConferenceSessionRecord,
  'status' | 'live' | 'has_minutes' | 'broadcast_count' | 'starts_at' | 'ends_at'
>;

export type SessionPhase = 'upcoming' | 'live' | 'ended';

/** Returns the phase of a session. A session that begins late counts as upcoming until its planned end. */
export function conferenceSessionPhase(session: ScheduledSession, now = Date.now()): SessionPhase {
  const { status, live, has_minutes, broadcast_count, starts_at = '' } = session;
  if (live) return 'live';
  // Broadcasts before the planned start are rehearsals, so they don't mean that the session is over.
  const wasBroadcast = broadcast_count > 0 && Date.parse(starts_at) <= now;
  const isOver = status !== 'scheduled' || has_minutes || wasBroadcast;
  return isOver || sessionEnd(session) <= now ? 'ended' : 'upcoming';
}

const dayLength = 24 * 60 * 60 * 1000;

/** Whether the loaded sessions are enough to show. During a conference, they must reach the current session. */
export function reachesPresent(
  { starts_on = '', ends_on = '' }: Pick<ConferenceRecord, 'starts_on' | 'ends_on'>,
  sessions: readonly ScheduledSession[],
  now = Date.now(),
): boolean {
  const takesPlace = Date.parse(starts_on) <= now && now < Date.parse(ends_on) + dayLength;
  return (
    !takesPlace || sessions.some((session) => conferenceSessionPhase(session, now) !== 'ended')
  );
}

const startOf = ({ starts_at = '' }: ScheduledSession): number => Date.parse(starts_at);

const byStart = (one: ScheduledSession, other: ScheduledSession) => startOf(one) - startOf(other);

export type ConferenceSchedule<Session> =
  | { kind: 'live' | 'next'; session: Session }
  | { kind: 'none' };

/** Returns the session that a visitor should open: a live session, or else the next. */
export function classifyConferenceSchedule<Session extends ScheduledSession>(
  sessions: readonly Session[],
  now = Date.now(),
): ConferenceSchedule<Session> {
  const inPhase = (phase: SessionPhase) =>
    sessions.filter((session) => conferenceSessionPhase(session, now) === phase);
  const [live] = inPhase('live');
  if (live) return { kind: 'live', session: live };
  const [next] = inPhase('upcoming').sort(byStart);
  return next ? { kind: 'next', session: next } : { kind: 'none' };
}

export interface ConferenceDay<Session = ConferenceSessionRecord> {
  /** An `isoDayKey`. */
  key: string;
  /** Midnight of that day in the device's time zone, for functions that format dates. */
  date: Date;
  sessions: Session[];
}

/** Groups sessions by day, in the device's time zone. */
export function groupConferenceSessionsByDay<Session extends ScheduledSession>(
  sessions: readonly Session[],
): ConferenceDay<Session>[] {
  const days = new Map<string, ConferenceDay<Session>>();
  for (const session of sessions.toSorted(byStart)) {
    const key = isoDayKey(session.starts_at);
    const date = dateOfIsoDayKey(key);
    const day = days.get(key);
    if (day) day.sessions.push(session);
    else if (date) days.set(key, { key, date, sessions: [session] });
  }
  return [...days.values()];
}
