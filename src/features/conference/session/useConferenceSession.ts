import { useCallback, useEffect, useMemo, useState } from 'react';
import { sessionEnd } from '#models/conferences/target.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { isLiveAgain } from './isLiveAgain.ts';
import { areMinutesPending, detailPollingInterval, pagePhase } from './pagePhase.ts';
import { speakerNamesById } from './speakerNamesById.ts';
import { useAssistantQuote } from './useAssistantQuote.ts';
import { useBroadcast } from './useBroadcast.ts';
import { useConferenceSchedule } from './useConferenceSchedule.ts';
import { type SessionAddress, useSessionDetail } from './useSessionDetail.ts';
import { useSessionTab } from './useSessionTab.ts';

/** How long the page waits for the summary after the end of a broadcast. */
const minutesPatienceMs = 120_000;

/** Whether `time` milliseconds have passed since an event. False if the time of the event is unknown. */
function useIsLongAgo(event: string | undefined, time: number): boolean {
  const [past, setPast] = useState<string>();
  useEffect(() => {
    const end = Date.parse(event ?? '') + time;
    if (Number.isNaN(end)) return undefined;
    const timer = setTimeout(() => setPast(event), Math.max(0, end - Date.now()));
    return () => clearTimeout(timer);
  }, [event, time]);
  return event !== undefined && past === event;
}

/** Returns everything that the page of a session shows, before, during and after the broadcast. */
export function useConferenceSession(address: SessionAddress) {
  const { slug, sessionId } = address;
  const [documentLanguage, setDocumentLanguage] = useState('');
  const {
    value: detail,
    isGone,
    answers,
    refresh,
    ...loading
  } = useSessionDetail(address, documentLanguage);
  const schedule = useConferenceSchedule(slug);

  const phase = detail && pagePhase(detail);
  const streaming = phase === 'live';
  const broadcastId = detail?.broadcast?.broadcast_id ?? 0;
  const broadcast = useBroadcast({ slug, sessionId, broadcastId, streaming, answers });
  const areWordsArriving = streaming && ['connecting', 'open'].includes(broadcast.connection);

  const { tab, chooseTab } = useSessionTab({
    broadcastId,
    isLive: streaming,
    hasEnded: broadcast.connection === 'ended',
    onEnd: () => void refresh().catch(() => {}),
  });
  const assistant = useAssistantQuote(broadcastId, streaming ? broadcast.live : undefined);

  const isPending = detail !== undefined && areMinutesPending(detail);
  const isLate = useIsLongAgo(detail?.broadcast?.ended_at, minutesPatienceMs);
  const timedOut = isPending && isLate;

  const plannedEnd = detail && sessionEnd(detail.session);
  const look = useCallback(() => {
    // Keep the shown broadcast only if the session is over. Until its planned end, a new broadcast may still begin.
    const isOver = phase === 'complete' && plannedEnd !== undefined && plannedEnd <= Date.now();
    return refresh((isOver && broadcastId) || undefined);
  }, [refresh, phase, plannedEnd, broadcastId]);
  const listed = schedule.sessions.find(({ session_id }) => session_id === sessionId);
  // Load the session again when its entry in the programme changes.
  useOnChange(listed, (before) => {
    if (before || isGone || loading.error !== undefined) look().catch(() => {});
  });
  usePolling(
    () => detailPollingInterval({ detail, listed: isGone ? undefined : listed, timedOut }),
    look,
  );
  const isAnotherLive =
    detail !== undefined &&
    phase === 'complete' &&
    address.broadcastId === undefined &&
    isLiveAgain(detail, schedule.sessions);

  const session = detail?.session;
  const speakerNames = useMemo(
    () => speakerNamesById(session, schedule.sessions),
    [session, schedule.sessions],
  );

  return {
    ...address,
    ...loading,
    detail,
    /** Whether the session can no longer be opened. False while its live transcript still arrives. */
    isGone: (isGone || schedule.isGone) && !areWordsArriving,
    refresh,
    documentLanguage,
    setDocumentLanguage,
    tab,
    chooseTab,
    schedule,
    /** Id of the broadcast that is shown, or 0 without a broadcast. */
    currentBroadcastId: broadcastId,
    streaming,
    isLiveAgain: isAnotherLive,
    broadcast,
    pending: isPending && !timedOut,
    timedOut,
    speakerNames,
    assistant,
  };
}

export type ConferenceSession = ReturnType<typeof useConferenceSession>;

/** A session whose details have been loaded. */
export type LoadedSession = ConferenceSession & { detail: ConferenceSessionDetailRecord };
