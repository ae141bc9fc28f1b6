import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import { isConferenceSessionLive } from '#features/live/events/sessionLive.ts';
import { sessionEnd } from '#models/conferences/target.ts';
import type { ConferenceSessionSpeakerRecord } from '#models/conferences/session.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { type ConferenceSidebarTab, useConferenceSessionTab } from '../useConferenceSessionTab.ts';
import { areMinutesPending, detailPollingInterval, isSettled } from './detailPolling.ts';
import { isLiveAgain } from './isLiveAgain.ts';
import type { ConferenceTranscriptQuote } from './transcriptQuote.ts';
import { useBroadcast } from './useBroadcast.ts';
import { useConferenceSchedule } from './useConferenceSchedule.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { type SessionAddress, useSessionDetail } from './useSessionDetail.ts';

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

const namesById = (speakers: readonly ConferenceSessionSpeakerRecord[]): Map<string, string> =>
  new Map(
    speakers.flatMap(({ speaker_id, name }) => (speaker_id ? [[speaker_id, name] as const] : [])),
  );

/**
 * Whether the quoted line is still in the transcript. The assistant refuses questions about a line that has been
 * corrected.
 */
const isStillInTranscript = ({ segments }: ConferenceLiveState, quote: ConferenceTranscriptQuote) =>
  segments.findLast(({ segment_id }) => segment_id === quote.segment_id)?.event_sequence ===
  Number(quote.event_sequence);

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
  const { sidebarTab, setSidebarTab } = useConferenceSessionTab();
  const schedule = useConferenceSchedule(slug);

  const broadcastId = detail?.broadcast?.broadcast_id ?? 0;
  const streaming = isConferenceSessionLive(detail);
  const broadcast = useBroadcast({ slug, sessionId, broadcastId, streaming, answers });

  const hasEnded = streaming && broadcast.hasEnded;
  const endShown = useRef<number>(undefined);
  /** Id of the broadcast whose end has opened the summary. Undefined once the user has chosen a tab. */
  const [endedBroadcastId, setEndedBroadcastId] = useState<number>();
  const showEnd = useEffectEvent(() => {
    // The stream may report the end several times, but the tab must switch only once.
    if (endShown.current === broadcastId) return;
    endShown.current = broadcastId;
    setEndedBroadcastId(broadcastId);
    void refresh().catch(() => {});
  });
  useEffect(() => {
    if (hasEnded) showEnd();
  }, [hasEnded]);
  const chooseTab = useCallback(
    (tab: ConferenceSidebarTab) => {
      setEndedBroadcastId(undefined);
      setSidebarTab(tab);
    },
    [setSidebarTab],
  );

  const { lost, failure } = broadcast;
  const isFollowed = streaming && !hasEnded && !lost && failure === undefined;
  const isNextLive = streaming && broadcastId !== endedBroadcastId;

  const isPending = detail !== undefined && areMinutesPending(detail);
  const isLate = useIsLongAgo(detail?.broadcast?.ended_at, minutesPatienceMs);
  const timedOut = isPending && isLate;
  const isOver = detail !== undefined && !streaming && isSettled(detail);
  const plannedEnd = detail && sessionEnd(detail.session);
  const look = useCallback(() => {
    // Keep the shown broadcast only if the session is over. Until its planned end, a new broadcast may still begin.
    const isKept = isOver && plannedEnd !== undefined && plannedEnd <= Date.now();
    return refresh((isKept && broadcastId) || undefined);
  }, [refresh, isOver, plannedEnd, broadcastId]);
  const listed = schedule.sessions.find(({ session_id }) => session_id === sessionId);
  // Load the session again when its entry in the programme changes.
  useOnChange(listed, (before) => {
    if (before || isGone || loading.error !== undefined) look().catch(() => {});
  });
  const state = { detail, listed: isGone ? undefined : listed, streaming, hasEnded, timedOut };
  usePolling(() => detailPollingInterval(state), look);
  const isAnotherLive =
    isOver && address.broadcastId === undefined && isLiveAgain(detail, schedule.sessions);

  const [quote, setQuote] = useState<ConferenceTranscriptQuote>();
  const [isAssistantOpen, setAssistantOpen] = useState(false);
  const clearQuote = useCallback(() => setQuote(undefined), []);
  /** Opens the assistant with a question about a line. */
  const askAbout = useCallback(
    (line: Omit<ConferenceTranscriptQuote, 'kind' | 'broadcast_id'>) => {
      setQuote({ kind: 'transcript', broadcast_id: broadcastId, ...line });
      setAssistantOpen(true);
    },
    [broadcastId],
  );
  const isQuotable =
    quote?.broadcast_id === broadcastId &&
    (!streaming || isStillInTranscript(broadcast.live, quote));
  if (quote && !isQuotable) setQuote(undefined);

  const speakers = detail?.session.speakers;
  const speakerNames = useMemo(() => {
    const own = speakers ?? [];
    const all = schedule.sessions.flatMap((session) => session.speakers);
    // For a repeated id, `namesById` keeps the first position and the last name. So the speakers of this session come
    // first, and have the names that this session gives them.
    return namesById([...own, ...all, ...own]);
  }, [speakers, schedule.sessions]);

  return {
    ...address,
    ...loading,
    detail,
    /** Whether the session can no longer be opened. False while its live transcript still arrives. */
    isGone: (isGone || schedule.isGone) && !isFollowed,
    refresh,
    documentLanguage,
    setDocumentLanguage,
    /** The tab beside the session. It returns to the user's choice when another broadcast begins. */
    tab: endedBroadcastId === undefined || isNextLive ? sidebarTab : 'summary',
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
    assistant: {
      open: isAssistantOpen,
      setOpen: setAssistantOpen,
      quote,
      clearQuote,
    },
    askAbout,
  };
}

export type ConferenceSession = ReturnType<typeof useConferenceSession>;

/** A session whose details have been loaded. */
export type LoadedSession = ConferenceSession & { detail: ConferenceSessionDetailRecord };
