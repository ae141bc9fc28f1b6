import { sessionEnd } from '#models/conferences/target.ts';
import type { ScheduledSession } from './schedule.ts';

/** Within this time before and after a session, the page polls quickly. */
const nearMs = 10 * 60_000;

/** Returns the milliseconds between now and a session, or 0 during the session. */
export function timeAwayFrom(session: ScheduledSession, now = Date.now()): number {
  const start = Date.parse(session.starts_at ?? '');
  if (session.live) return 0;
  return Number.isNaN(start) ? Infinity : Math.max(start - now, now - sessionEnd(session), 0);
}

/** Polling interval when no session is near, in case organizers correct or unpublish something. */
const readingIntervalMs = 60_000;

/** Returns `quick` if a session is near, otherwise `slow`. `away` is the time between now and the nearest session. */
export const pollingPace = (quick: number, away: number, slow = readingIntervalMs): number =>
  away < nearMs ? quick : slow;
