import { isConferenceSessionLive } from '#features/live/events/sessionLive.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { pollingPace, readingIntervalMs, timeAwayFrom } from '../pollingPace.ts';
import { areMinutesPending } from './useMinutesWait.ts';

/** Whether the summary is missing, or the service is still preparing the summary or the recording. */
function isProcessing(detail: ConferenceSessionDetailRecord): boolean {
  const { session, broadcast } = detail;
  const { audio, video } = broadcast?.replay ?? {};
  // When a session is live again, its `has_minutes` is false, although an earlier broadcast has a summary.
  const hasMinutes = session.has_minutes || broadcast?.has_minutes;
  return (
    !hasMinutes ||
    areMinutesPending(detail) ||
    [audio?.status, video?.status].includes('processing')
  );
}

/**
 * Returns the milliseconds until a session should be loaded again. `detail` is undefined if the session couldn't be
 * loaded. `timedOut` is set when its summary takes so long that the page no longer waits for it.
 */
export function detailPollingInterval(
  detail: ConferenceSessionDetailRecord | undefined,
  timedOut: boolean,
  now = Date.now(),
): number {
  if (!detail) return readingIntervalMs;
  if (isConferenceSessionLive(detail)) return 10_000;
  const endedAt = detail.broadcast?.ended_at;
  const sinceEndMs = endedAt ? now - Date.parse(endedAt) : Infinity;
  const awayMs = Math.min(timeAwayFrom(detail.session, now), sinceEndMs);
  return pollingPace(isProcessing(detail) && !timedOut ? 3000 : 10_000, awayMs);
}
