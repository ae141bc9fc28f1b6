import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { sessionEnd } from '#models/conferences/target.ts';
import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';

/** What tells where in the programme a session stands. */
export type ScheduledSession = Pick<
  ConferenceSessionRecord,
  'status' | 'live' | 'has_minutes' | 'broadcast_count' | 'starts_at' | 'ends_at'
>;

export type SessionPhase = 'upcoming' | 'live' | 'ended';

/** A session that begins late is still to come as long as its time has not passed. */
export function conferenceSessionPhase(session: ScheduledSession, now = Date.now()): SessionPhase {
  const { status, live, has_minutes, broadcast_count, starts_at = '' } = session;
  if (live) return 'live';
  // Organizers also see broadcasts that were rehearsals.
  const wasBroadcast = broadcast_count > 0 && Date.parse(starts_at) <= now;
  const isOver = status !== 'scheduled' || has_minutes || wasBroadcast;
  return isOver || sessionEnd(session) <= now ? 'ended' : 'upcoming';
}

const dayLength = 24 * 60 * 60 * 1000;

/** Whether the first sessions of a programme are enough. On its third day, nobody looks for what happened on the first. */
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

/** What a visitor should go to: the session that is on, else the next one. */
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
  /** Midnight of that day on this device, for the functions that write dates. */
  date: Date;
  sessions: Session[];
}

/** The programme day by day. Its days and times are those of this device, wherever the conference takes place. */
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
