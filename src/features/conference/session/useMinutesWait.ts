import { useEffect, useState } from 'react';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';

/** Whether the service is still writing the minutes, that is, the summary of the session. */
export const areMinutesPending = ({ warnings }: ConferenceSessionDetailRecord): boolean =>
  warnings.includes('VORLANE_INCLUDE_NOT_READY');

/** How long the page waits for the summary after the end of a broadcast. */
const minutesPatienceMs = 120_000;

/** Returns whether the page waits for the summary of a session, or has waited too long. */
export function useMinutesWait(detail?: ConferenceSessionDetailRecord): {
  pending: boolean;
  timedOut: boolean;
} {
  const endedAt = detail?.broadcast?.ended_at;
  /** The end of the broadcast for whose summary the page has waited too long. */
  const [lateEnd, setLateEnd] = useState<string>();
  useEffect(() => {
    const patienceEndMs = Date.parse(endedAt ?? '') + minutesPatienceMs;
    if (Number.isNaN(patienceEndMs)) return undefined;
    const timer = setTimeout(() => setLateEnd(endedAt), Math.max(0, patienceEndMs - Date.now()));
    return () => clearTimeout(timer);
  }, [endedAt]);
  const isPending = detail !== undefined && areMinutesPending(detail);
  const isLate = endedAt !== undefined && lateEnd === endedAt;
  return { pending: isPending && !isLate, timedOut: isPending && isLate };
}
