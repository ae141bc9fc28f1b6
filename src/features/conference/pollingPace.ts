import { sessionEnd } from '#models/conferences/target.ts';
import type { ScheduledSession } from './schedule.ts';

/**
 * Shortly before and after a session, something can change at any moment. This is the length of that time in
 * milliseconds.
 */
const nearMs = 10 * 60_000;

/** Returns the milliseconds between now and a session, or 0 during the session. */
export function timeAwayFrom(session: ScheduledSession, now = Date.now()): number {
  const start = Date.parse(session.starts_at ?? '');
  if (session.live) return 0;
  return Number.isNaN(start) ? Infinity : Math.max(start - now, now - sessionEnd(session), 0);
}

/** Even old content is read again from time to time, because organizers may correct or unpublish it. */
const readingIntervalMs = 60_000;

/** Returns the milliseconds until the next request. `away` is the time between now and the nearest session. */
export const pollingPace = (quick: number, away: number, slow = readingIntervalMs): number =>
  away < nearMs ? quick : slow;
