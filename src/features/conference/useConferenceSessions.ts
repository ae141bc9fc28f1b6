import { useCallback, useState } from 'react';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { collectUntil } from '#transport/calls/pages.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import type { ConferenceWithSessions } from './detail/conferenceWithSessions.ts';
import { pollingPace, timeAwayFrom } from './pollingPace.ts';
import { withRoomNames } from './roomName.ts';
import { reachesPresent } from './schedule.ts';

/** Polling interval while a session is live or about to begin. */
const refreshIntervalMs = 5000;

const readSessions = (slug: string, page_token: string) =>
  conferenceApi.listConferenceSessions(slug, { limit: 50, page_token });

/** Loads a conference with at least `wantedParts` parts of its list of sessions. */
async function readConferenceSessions(
  slug: string,
  wantedParts = 1,
): Promise<ConferenceWithSessions> {
  const { sessions, sessions_next_page_token, ...page } = await conferenceApi.getConference(slug);
  const { items, nextToken, pages } = await collectUntil(
    async (page_token) =>
      page_token
        ? readSessions(slug, page_token)
        : { items: sessions, next_page_token: sessions_next_page_token },
    (read, parts) => parts >= wantedParts && reachesPresent(page.conference, read),
  );
  // A session that moves during loading can be in two parts, so remove duplicates.
  const each = new Map(items.map((session) => [session.session_id, session]));
  const all = withRoomNames([...each.values()], page.venues);
  return { ...page, items: all, next_page_token: nextToken, parts: pages };
}

/** Returns the milliseconds between now and the nearest session that may still change. */
const timeAwayFromAll = (sessions: readonly ConferenceSessionRecord[]): number =>
  Math.min(
    ...sessions.map((session) =>
      session.has_minutes && !session.live ? Infinity : timeAwayFrom(session),
    ),
  );

/** Returns the programme of a conference, and refreshes it while sessions begin and end. */
export function useConferenceSessions(slug: string, interval = refreshIntervalMs) {
  const list = useLoadedList(
    slug,
    async (loaded?: ConferenceWithSessions): Promise<ConferenceWithSessions> => {
      if (!loaded) return readConferenceSessions(slug);
      const further = await readSessions(slug, loaded.next_page_token);
      const items = withRoomNames(further.items, loaded.venues);
      return { ...loaded, ...further, items, parts: loaded.parts + 1 };
    },
    ({ session_id }) => session_id,
  );

  /** Slug of a conference that has been unpublished since it was loaded. */
  const [goneSlug, setGoneSlug] = useState<string>();
  const latest = useLatest(list);
  const refresh = useCallback(async () => {
    const loaded = latest.current.value;
    const fresh = await readConferenceSessions(slug, loaded?.parts).catch((failure: unknown) => {
      if (isNotFoundError(failure)) setGoneSlug(slug);
      throw failure;
    });
    setGoneSlug(undefined);
    const { value, loading, more, change } = latest.current;
    // The user has opened another conference or loaded more sessions, so ignore this response.
    if (value !== loaded || loading || more.loading) return;
    // If the first request has failed, `change` loads the list now.
    change(() => withStructuralSharing(loaded, fresh));
  }, [latest, slug]);
  const { loading, value: { items } = { items: [] } } = list;
  usePolling(() => (loading ? undefined : pollingPace(interval, timeAwayFromAll(items))), refresh);
  return { ...list, isGone: goneSlug === slug };
}
