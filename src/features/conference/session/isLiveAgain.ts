import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';

/** Whether another broadcast of a session runs than the one that its readers see, which is over. */
export function isLiveAgain(
  { session, broadcast }: Pick<ConferenceSessionDetailRecord, 'session' | 'broadcast'>,
  programme: readonly ConferenceSessionRecord[],
): boolean {
  if (broadcast?.current === false && session.live) return true;
  // The programme may not know of its end yet.
  return programme.some(
    ({ session_id, live, broadcast_count }) =>
      session_id === session.session_id && live && broadcast_count > session.broadcast_count,
  );
}
