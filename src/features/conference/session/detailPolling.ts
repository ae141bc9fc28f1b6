import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { pollingPace, timeAwayFrom } from '../pollingPace.ts';
import type { ScheduledSession } from '../schedule.ts';

/** The service still makes the minutes. */
export const areMinutesPending = ({ warnings }: ConferenceSessionDetailRecord): boolean =>
  warnings.includes('VORLANE_INCLUDE_NOT_READY');

/** The service still writes, or makes something of the recording. */
function isProcessing(detail: ConferenceSessionDetailRecord): boolean {
  const { session, broadcast } = detail;
  const { audio, video } = broadcast?.replay ?? {};
  // A session that is live again has none, while the broadcast that its readers see keeps them.
  const hasMinutes = session.has_minutes || broadcast?.has_minutes;
  return (
    !hasMinutes ||
    areMinutesPending(detail) ||
    [audio?.status, video?.status].includes('processing')
  );
}

/** A session is over, and there is all that will be of it. Its readers keep the broadcast that they see. */
export function isSettled(detail: ConferenceSessionDetailRecord): boolean {
  const { broadcast } = detail;
  const { video } = broadcast?.replay ?? {};
  const hasMoreParts = video?.status === 'partial' && video.ready_part_count < video.part_count;
  const isRunning = broadcast?.live || (broadcast?.current === true && !broadcast.ended_at);
  return !isRunning && !isProcessing(detail) && !hasMoreParts;
}

/** For a session that is also in the programme, which is read more often and shows most changes. */
const listedIntervalMs = 10 * 60_000;

interface ShownSession {
  detail?: ConferenceSessionDetailRecord;
  /** The same session in the programme, which is much shorter and read more often. It tells first that one has begun. */
  listed?: Pick<ScheduledSession, 'live'>;
  streaming: boolean;
  /** The broadcast has said that it is over, and the service does not know yet. */
  hasEnded: boolean;
  /** Nobody should wait for the minutes any longer. */
  timedOut: boolean;
}

/** After how many milliseconds to look what has become of a session. */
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
  // The programme doesn't show whether a replay is ready.
  return pollingPace(quick, Math.min(away, now - Date.parse(endedAt)));
}
