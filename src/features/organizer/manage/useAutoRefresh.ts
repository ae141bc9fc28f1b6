import { conferenceSessionPhase } from '#features/conference/schedule.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { usePolling } from '#ui/environment/usePolling.ts';

const intervalMs = 10_000;

/** Whether the service will soon change the session by itself. */
function isChanging(session: ConferenceSessionRecord): boolean {
  const { live, has_minutes, broadcast_count } = session;
  const lacksMinutes = broadcast_count > 0 && !has_minutes;
  return live || (lacksMinutes && conferenceSessionPhase(session) === 'ended');
}

/** Refreshes the conference once a minute, or more often while a session is live or its minutes are being written. */
export function useAutoRefresh(
  sessions: readonly ConferenceSessionRecord[],
  refresh: () => Promise<void>,
  canRefresh: () => boolean,
): void {
  const areChanging = sessions.some(isChanging);
  usePolling(() => (areChanging && canRefresh() ? intervalMs : undefined), refresh);
  useRevalidation(refresh, { eachMinute: true, canRefresh });
}
