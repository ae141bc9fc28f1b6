import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { conferenceSessionPhase } from './schedule.ts';

/** Between "live" and "done" the service writes the minutes. */
export type SessionState = 'upcoming' | 'live' | 'processing' | 'done';

/** `processing`: the sessions whose broadcast has ended, though they still count as live. */
export function sessionState(
  session: ConferenceSessionRecord,
  processing?: ReadonlySet<number>,
): SessionState {
  const phase = conferenceSessionPhase(session);
  if (phase === 'live' && processing?.has(session.session_id)) return 'processing';
  return phase === 'ended' ? 'done' : phase;
}
