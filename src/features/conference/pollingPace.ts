import { sessionEnd } from '#models/conferences/target.ts';
import type { ScheduledSession } from './schedule.ts';

/** Organizers may begin a session early. From this time before its planned start, guests may be waiting for it. */
const earlyMs = 2 * 60 * 60_000;

/** Within this time before and after a session, the page polls quickly. */
const nearMs = 10 * 60_000;

/** Returns the milliseconds between now and the time in which a session may take place, or 0 during that time. */
export function timeAwayFrom(session: ScheduledSession, now = Date.now()): number {
  if (session.live) return 0;
  const start = Date.parse(session.starts_at ?? '');
  if (Number.isNaN(start)) return Infinity;
  return Math.max(start - earlyMs - now, now - sessionEnd(session), 0);
}

/** Polling interval when no session is near, in case organizers correct or unpublish something. */
export const readingIntervalMs = 60_000;

/** Returns `quick` if a session is near, otherwise a minute. `away` is the time between now and the nearest session. */
export const pollingPace = (quick: number, away: number): number =>
  away < nearMs ? quick : readingIntervalMs;
