import { isConferenceSessionLive } from '#features/live/events/sessionLive.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { pollingPace, timeAwayFrom } from '../pollingPace.ts';
import type { ScheduledSession } from '../schedule.ts';

/**
 * What the page of a session is showing. `waiting`: for a broadcast to begin, or for the service to report its end.
 * `processing`: after a broadcast, until its summary and its files are ready. `complete`: nothing is missing, so the
 * page keeps the shown broadcast, even if a newer one begins.
 */
type PagePhase = 'waiting' | 'live' | 'processing' | 'complete';

/** Whether the service is still writing the minutes, that is, the summary of the session. */
export const areMinutesPending = ({ warnings }: ConferenceSessionDetailRecord): boolean =>
  warnings.includes('VORLANE_INCLUDE_NOT_READY');

/** Whether the summary is missing, or the service is still preparing the summary or the recording. */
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

export function pagePhase(detail: ConferenceSessionDetailRecord): PagePhase {
  const { broadcast } = detail;
  if (isConferenceSessionLive(detail)) return 'live';
  if (broadcast?.current && !broadcast.ended_at) return 'waiting';
  const { video } = broadcast?.replay ?? {};
  const hasMoreParts = video?.status === 'partial' && video.ready_part_count < video.part_count;
  if (!isProcessing(detail) && !hasMoreParts) return 'complete';
  return broadcast?.ended_at ? 'processing' : 'waiting';
}

/** Polling interval for a session in the programme, which is refreshed more often and shows most changes. */
const listedIntervalMs = 10 * 60_000;

interface ShownSession {
  detail?: ConferenceSessionDetailRecord;
  /** The session's entry in the programme, which is the first to show that the session has begun. */
  listed?: Pick<ScheduledSession, 'live'>;
  /** Set when the summary takes so long that the page no longer waits for it. */
  timedOut: boolean;
}

/** Returns the milliseconds until the session should be loaded again, or undefined before it has loaded. */
export function detailPollingInterval(
  { detail, listed, timedOut }: ShownSession,
  now = Date.now(),
): number | undefined {
  if (!detail) return undefined;
  const quick = isProcessing(detail) && !timedOut ? 3000 : 10_000;
  const slow = listed && listedIntervalMs;
  const awayMs = listed?.live ? 0 : timeAwayFrom(detail.session, now);
  switch (pagePhase(detail)) {
    case 'live':
      return 10_000;
    case 'waiting':
      return pollingPace(quick, awayMs, slow);
    case 'processing': {
      const sinceEndMs = now - Date.parse(detail.broadcast!.ended_at!);
      // The programme doesn't show whether a replay is ready, so poll the session itself.
      return pollingPace(quick, Math.min(awayMs, sinceEndMs));
    }
    case 'complete':
      return pollingPace(quick, Infinity, slow);
  }
}
