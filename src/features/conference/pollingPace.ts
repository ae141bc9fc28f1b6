import { sessionEnd } from '#models/conferences/target.ts';
import type { ScheduledSession } from './schedule.ts';

/** So long before and after a session something may happen at any moment; in milliseconds. */
const nearness = 10 * 60_000;

/** How far a session is from now, before it or after it; nothing while it takes place. */
export function timeAwayFrom(session: ScheduledSession, now = Date.now()): number {
  const start = Date.parse(session.starts_at ?? '');
  if (session.live) return 0;
  return Number.isNaN(start) ? Infinity : Math.max(start - now, now - sessionEnd(session), 0);
}

/** However old it is what somebody reads, its organizers may correct it, or take it back. */
const readingIntervalMs = 60_000;

/** After how many milliseconds to look again at what is so far from now: quickly while something happens. */
export const pollingPace = (quick: number, away: number, slow = readingIntervalMs): number =>
  away < nearness ? quick : slow;
