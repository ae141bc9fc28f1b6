import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { pollingPace, timeAwayFrom } from '../pollingPace.ts';
import type { ScheduledSession } from '../schedule.ts';

/** Whether the service is still writing the minutes, that is, the summary of the session. */
export const areMinutesPending = ({ warnings }: ConferenceSessionDetailRecord): boolean =>
  warnings.includes('VORLANE_INCLUDE_NOT_READY');

/** Whether the service is still writing the summary or preparing the recording. */
function isProcessing(detail: ConferenceSessionDetailRecord): boolean {
  const { session, broadcast } = detail;
  const { audio, video } = broadcast?.replay ?? {};
  // When a session is live again, its `has_minutes` is false, although the shown broadcast has a summary.
  const hasMinutes = session.has_minutes || broadcast?.has_minutes;
  return (
    !hasMinutes ||
    areMinutesPending(detail) ||
    [audio?.status, video?.status].includes('processing')
  );
}

/**
 * Whether a session is over and complete. The page then keeps the shown broadcast, even if a newer broadcast begins.
 */
export function isSettled(detail: ConferenceSessionDetailRecord): boolean {
  const { broadcast } = detail;
  const { video } = broadcast?.replay ?? {};
  const hasMoreParts = video?.status === 'partial' && video.ready_part_count < video.part_count;
  const isRunning = broadcast?.live || (broadcast?.current === true && !broadcast.ended_at);
  return !isRunning && !isProcessing(detail) && !hasMoreParts;
}

/** Polling interval for a session in the programme, which is refreshed more often and shows most changes. */
const listedIntervalMs = 10 * 60_000;

interface ShownSession {
  detail?: ConferenceSessionDetailRecord;
  /** The session's entry in the programme, which is the first to show that the session has begun. */
  listed?: Pick<ScheduledSession, 'live'>;
  streaming: boolean;
  /** Set when the stream has reported the end, but the service still lists the session as live. */
  hasEnded: boolean;
  /** Set when the summary takes so long that the page no longer waits for it. */
  timedOut: boolean;
}

/** Returns the milliseconds until the session should be loaded again, or undefined before it has loaded. */
export function detailPollingInterval(
  { detail, listed, streaming, hasEnded, timedOut }: ShownSession,
  now = Date.now(),
): number | undefined {
  if (!detail) return undefined;
  const quick = !streaming && !timedOut && isProcessing(detail) ? 3000 : 10_000;
  if (streaming || hasEnded) return quick;
  const slow = listed && listedIntervalMs;
  if (isSettled(detail)) return pollingPace(quick, Infinity, slow);
  const away = listed?.live ? 0 : timeAwayFrom(detail.session, now);
  const endedAt = detail.broadcast?.ended_at;
  if (!endedAt) return pollingPace(quick, away, slow);
  // The programme doesn't show whether a replay is ready, so poll the session itself.
  return pollingPace(quick, Math.min(away, now - Date.parse(endedAt)));
}
