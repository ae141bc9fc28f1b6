import { useCallback, useRef, useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { refreshAccessToken } from '#transport/session/refresh.ts';
import { accessTokenExpiresWithin, getRefreshToken } from '#transport/session/tokens.ts';
import { type Loaded, useLoaded } from '#ui/status/useLoaded.ts';

export interface SessionAddress {
  slug: string;
  sessionId: number;
  /** Absent: the one that the service shows. */
  broadcastId?: number;
}

interface SessionDetail extends Loaded<ConferenceSessionDetailRecord> {
  /** How often the service has been heard. */
  answers: number;
  /** Its organizers have taken it back since it was read. */
  isGone: boolean;
  /** Looks what has become of the session, or of one of its broadcasts, without a sign of it. */
  refresh: (shownBroadcast?: number) => Promise<void>;
}

/** A session with the minutes in the language that the reader chose. What has not changed stays the very same. */
export function useSessionDetail(
  { slug, sessionId, broadcastId }: SessionAddress,
  documentLanguage: string,
): SessionDetail {
  const loads = useRef(0);
  const [answers, setAnswers] = useState(0);
  const [isGone, setGone] = useState(false);

  async function read(known?: ConferenceSessionDetailRecord, shownBroadcast?: number) {
    const languages = documentLanguage ? [documentLanguage] : [];
    const ask = (broadcast?: number) =>
      conferenceApi.getConferenceSession(slug, sessionId, broadcast, languages);
    // A new page asks before it knows its user, and a rehearsal only organizers see.
    if (broadcastId && getRefreshToken() && accessTokenExpiresWithin())
      await refreshAccessToken().catch(() => {});
    const answer = await ask(shownBroadcast ?? broadcastId).catch((failure: unknown) => {
      // The broadcast alone may be gone.
      if (!shownBroadcast || !isNotFoundError(failure)) throw failure;
      return ask(broadcastId);
    });
    return withStructuralSharing(known, answer);
  }

  const loaded = useLoaded<ConferenceSessionDetailRecord>(
    `${slug} ${sessionId} ${broadcastId}`,
    async (_signal, known) => {
      loads.current += 1;
      // Whoever chooses another language goes on with the broadcast that they read.
      const detail = await read(known, known?.broadcast?.broadcast_id);
      setAnswers((count) => count + 1);
      return detail;
    },
  );
  const { reload, replace } = loaded;

  const latest = useLatest({ read, value: loaded.value });
  const refresh = useCallback(
    async (shownBroadcast?: number) => {
      loads.current += 1;
      const own = loads.current;
      const { read: readNow, value: known } = latest.current;
      const detail = await readNow(known, shownBroadcast).catch((failure: unknown) => {
        if (isNotFoundError(failure)) setGone(true);
        throw failure;
      });
      setGone(false);
      // What was asked for since then is newer.
      if (loads.current !== own) return;
      replace(detail);
      setAnswers((count) => count + 1);
    },
    [latest, replace],
  );

  useOnChange(documentLanguage, reload);

  return { ...loaded, isGone, answers, refresh };
}
