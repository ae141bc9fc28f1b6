import { useCallback } from 'react';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { sessionEnd } from '#models/conferences/target.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { detailPollingInterval, pagePhase } from './pagePhase.ts';

interface PolledSession {
  /** Undefined until the session has loaded. */
  detail?: ConferenceSessionDetailRecord;
  /** The session's entry in the programme. */
  listed?: ConferenceSessionRecord;
  /** Set when the session has been unpublished since it was loaded. */
  isGone: boolean;
  /** The error of the last load that the user can see. */
  error?: unknown;
  /** Set when the summary takes so long that the page no longer waits for it. */
  timedOut: boolean;
  /** Loads the session again. `shownBroadcast` is the id of the broadcast that the page should keep. */
  refresh: (shownBroadcast?: number) => Promise<void>;
}

/** Loads a session again at an interval, and whenever its entry in the programme changes. */
export function useSessionDetailPolling({
  detail,
  listed,
  isGone,
  error,
  timedOut,
  refresh,
}: PolledSession): void {
  const isComplete = detail !== undefined && pagePhase(detail) === 'complete';
  const plannedEnd = detail && sessionEnd(detail.session);
  const broadcastId = detail?.broadcast?.broadcast_id;
  const look = useCallback(() => {
    // Keep the shown broadcast only if the session is over. Until its planned end, a new broadcast may still begin.
    const isOver = isComplete && plannedEnd !== undefined && plannedEnd <= Date.now();
    return refresh(isOver ? broadcastId : undefined);
  }, [refresh, isComplete, plannedEnd, broadcastId]);

  useOnChange(listed, (before) => {
    if (before || isGone || error !== undefined) look().catch(() => {});
  });
  usePolling(
    () => detailPollingInterval({ detail, listed: isGone ? undefined : listed, timedOut }),
    look,
  );
}
