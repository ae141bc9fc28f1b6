import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { conferenceSessionPhase } from './schedule.ts';

/** State of a session. `processing` means that the broadcast is over and the service is writing the summary. */
export type SessionState = 'upcoming' | 'live' | 'processing' | 'done';

/**
 * Returns the state of a session. `processing` contains the ids of sessions that still count as live although their
 * broadcast has ended.
 */
export function sessionState(
  session: ConferenceSessionRecord,
  processing?: ReadonlySet<number>,
): SessionState {
  const phase = conferenceSessionPhase(session);
  if (phase === 'live' && processing?.has(session.session_id)) return 'processing';
  return phase === 'ended' ? 'done' : phase;
}
