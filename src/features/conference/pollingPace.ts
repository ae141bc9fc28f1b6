import { sessionEnd } from '#models/conferences/target.ts';
import type { ScheduledSession } from './schedule.ts';

/** Time before and after a session in which the page polls quickly, because something can change at any time. */
const nearMs = 10 * 60_000;

/** Returns the milliseconds between now and a session, or 0 during the session. */
export function timeAwayFrom(session: ScheduledSession, now = Date.now()): number {
  const start = Date.parse(session.starts_at ?? '');
  if (session.live) return 0;
  return Number.isNaN(start) ? Infinity : Math.max(start - now, now - sessionEnd(session), 0);
}

/**
 * Polling interval when no session is near. Even old content is loaded again, because organizers may correct or
 * unpublish it.
 */
const readingIntervalMs = 60_000;

/**
 * Returns the milliseconds until the next request: `quick` near a session, otherwise `slow`. `away` is the time between
 * now and the nearest session.
 */
export const pollingPace = (quick: number, away: number, slow = readingIntervalMs): number =>
  away < nearMs ? quick : slow;
