import { useCallback, useRef, useState } from 'react';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { refreshAccessToken } from '#transport/session/refresh.ts';
import { accessTokenExpiresWithin, getRefreshToken } from '#transport/session/tokens.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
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
  /** Loads the session again in the background. */
  refresh: () => Promise<void>;
}

/** Loads a session with its summary in the chosen language. */
export function useSessionDetail(
  { slug, sessionId, broadcastId }: SessionAddress,
  documentLanguage: string,
): SessionDetail {
  /** Number of requests that have begun. A response is ignored if a newer request has begun. */
  const requests = useRef(0);
  const [answers, setAnswers] = useState(0);
  const [isGone, setGone] = useState(false);

  async function request(): Promise<ConferenceSessionDetailRecord> {
    // Only organizers can see a rehearsal, so get an access token before the request.
    if (broadcastId && getRefreshToken() && accessTokenExpiresWithin())
      await refreshAccessToken().catch(() => {});
    const languages = documentLanguage ? [documentLanguage] : [];
    return conferenceApi.getConferenceSession(slug, sessionId, broadcastId, languages);
  }

  const loaded = useLoaded<ConferenceSessionDetailRecord>(
    `${slug} ${sessionId} ${broadcastId}`,
    async (_signal, loaded) => {
      requests.current += 1;
      const detail = await request();
      setAnswers((count) => count + 1);
      return withStructuralSharing(loaded, detail);
    },
  );
  const { current, reload, replace } = loaded;

  const latestRequest = useLatest(request);
  const refresh = useCallback(async () => {
    requests.current += 1;
    const ownRequest = requests.current;
    const detail = await latestRequest.current().catch((failure: unknown) => {
      if (isNotFoundError(failure)) setGone(true);
      throw failure;
    });
    setGone(false);
    if (requests.current !== ownRequest) return;
    replace(withStructuralSharing(current().value, detail));
    setAnswers((count) => count + 1);
  }, [latestRequest, current, replace]);

  useOnChange(documentLanguage, reload);

  return { ...loaded, isGone, answers, refresh };
}
