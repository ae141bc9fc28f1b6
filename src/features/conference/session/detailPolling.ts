import type { ConferenceSessionDetailRecord } from '#records/conferences/sessionDetail.ts';

/** The service still makes the minutes. */
export const areMinutesPending = ({ warnings }: ConferenceSessionDetailRecord): boolean =>
  warnings.includes('VORLANE_INCLUDE_NOT_READY');

interface ShownSession {
  detail?: ConferenceSessionDetailRecord;
  streaming: boolean;
  /** The broadcast has said that it is over, and the service does not know yet. */
  hasEnded: boolean;
  /** Nobody should wait for the minutes any longer. */
  timedOut: boolean;
}

/** After how many milliseconds to look what has become of a session; nothing where nothing will change. */
export function detailPollingInterval({
  detail,
  streaming,
  hasEnded,
  timedOut,
}: ShownSession): number | undefined {
  if (!detail) return undefined;
  const { session, broadcast } = detail;
  const { audio, video } = broadcast?.replay ?? {};
  const isProcessing =
    !session.has_minutes ||
    areMinutesPending(detail) ||
    [audio?.status, video?.status].includes('processing');
  const hasMoreParts = video?.status === 'partial' && video.ready_part_count < video.part_count;
  const isRunning = broadcast?.current === true && !broadcast.ended_at;
  const isComing = !streaming && (isProcessing || hasMoreParts);
  if (!isRunning && !hasEnded && !isComing) return undefined;
  return !streaming && isProcessing && !timedOut ? 3000 : 10_000;
}
