import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';

/** Whether a newer broadcast of a session is live while the page shows an earlier one. */
export function isLiveAgain(
  { session, broadcast }: Pick<ConferenceSessionDetailRecord, 'session' | 'broadcast'>,
  programme: readonly ConferenceSessionRecord[],
): boolean {
  if (broadcast?.current === false && session.live) return true;
  // The programme may still list the shown broadcast as live, so compare the number of broadcasts.
  return programme.some(
    ({ session_id, live, broadcast_count }) =>
      session_id === session.session_id && live && broadcast_count > session.broadcast_count,
  );
}
