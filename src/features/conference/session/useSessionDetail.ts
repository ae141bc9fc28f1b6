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
  /** Undefined for the broadcast that the service chooses. */
  broadcastId?: number;
}

interface SessionDetail extends Loaded<ConferenceSessionDetailRecord> {
  /** Number of responses that the service has sent. */
  answers: number;
  /** Set when the session has been unpublished since it was loaded. */
  isGone: boolean;
  /**
   * Loads the session again in the background. `shownBroadcast` is the id of the broadcast that the page should keep.
   */
  refresh: (shownBroadcast?: number) => Promise<void>;
}

/** Loads a session with its summary in the chosen language. */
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
    // Only organizers can see a rehearsal, so get an access token before the request.
    if (broadcastId && getRefreshToken() && accessTokenExpiresWithin())
      await refreshAccessToken().catch(() => {});
    const answer = await ask(shownBroadcast ?? broadcastId).catch((failure: unknown) => {
      // The shown broadcast may have been deleted, so try again with the broadcast from the page's address.
      if (!shownBroadcast || !isNotFoundError(failure)) throw failure;
      return ask(broadcastId);
    });
    return withStructuralSharing(known, answer);
  }

  const loaded = useLoaded<ConferenceSessionDetailRecord>(
    `${slug} ${sessionId} ${broadcastId}`,
    async (_signal, known) => {
      loads.current += 1;
      // When the user chooses another language, keep the broadcast that is shown, even if a newer one has begun.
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
      // A newer request has begun, so ignore this response.
      if (loads.current !== own) return;
      replace(detail);
      setAnswers((count) => count + 1);
    },
    [latest, replace],
  );

  useOnChange(documentLanguage, reload);

  return { ...loaded, isGone, answers, refresh };
}
