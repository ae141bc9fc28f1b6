import { useMemo, useState } from 'react';
import { isConferenceSessionLive } from '#features/live/events/sessionLive.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { detailPollingInterval } from './detailPollingInterval.ts';
import { useAssistantQuote } from './useAssistantQuote.ts';
import { useBroadcast } from './useBroadcast.ts';
import { useConferenceSchedule } from './useConferenceSchedule.ts';
import { useMinutesWait } from './useMinutesWait.ts';
import { type SessionAddress, useSessionDetail } from './useSessionDetail.ts';
import { useSessionTab } from './useSessionTab.ts';

type SessionSpeakers = Pick<ConferenceSessionRecord, 'speakers'>;

/** Returns the names of all speakers in the programme. The speakers of `session` come first. */
function speakerNamesById(
  session: SessionSpeakers | undefined,
  programme: readonly SessionSpeakers[],
): Map<string, string> {
  const own = session?.speakers ?? [];
  const all = programme.flatMap(({ speakers }) => speakers);
  // For a repeated id, a `Map` keeps the first position and the last name. So the speakers of this session come first,
  // and have the names that this session gives them.
  return new Map(
    [...own, ...all, ...own].flatMap(({ speaker_id, name }) =>
      speaker_id ? [[speaker_id, name] as const] : [],
    ),
  );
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

  const streaming = isConferenceSessionLive(detail);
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

  const { pending, timedOut } = useMinutesWait(detail);
  usePolling(() => detailPollingInterval(detail, timedOut), refresh);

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
    broadcast,
    pending,
    timedOut,
    speakerNames,
    assistant,
  };
}

export type ConferenceSession = ReturnType<typeof useConferenceSession>;

/** A session whose details have been loaded. */
export type LoadedSession = ConferenceSession & { detail: ConferenceSessionDetailRecord };
