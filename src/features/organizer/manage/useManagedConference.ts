import { useEffect, useEffectEvent } from 'react';
import { useOwnConferences } from '#features/conference/ownConferences.ts';
import { reachesPresent } from '#features/conference/schedule.ts';
import { useNotedPages, useWantedPages } from '#features/conference/usePagesInAddress.ts';
import { organizerApi, programmeApi } from '#models/conferences/api.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { collectUntil } from '#transport/calls/pages.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import { findOwnConference } from '../ownConference.ts';

const pageSize = 20;

export interface ManagedConference {
  conference: ConferenceRecord;
  venues: ConferenceVenueRecord[];
  /** The sessions that have been loaded so far. */
  items: ConferenceSessionRecord[];
  next_page_token: string;
  /** The number of pages of sessions that have been loaded. */
  pages: number;
}

const readSessions = (conferenceId: number, page_token?: string) =>
  programmeApi.listOrganizerConferenceSessions(conferenceId, { limit: pageSize, page_token });

async function readConference(slug: string, wantedPages: number): Promise<ManagedConference> {
  const listed = await findOwnConference(slug);
  const { conference_id } = listed;
  const [{ conference, venues }, { items, nextToken, pages }] = await Promise.all([
    organizerApi.getOrganizerConference(conference_id),
    collectUntil(
      (page_token) => readSessions(conference_id, page_token),
      (sessions, loadedPages) => loadedPages >= wantedPages && reachesPresent(listed, sessions),
    ),
  ]);
  useOwnConferences.getState().put(conference);
  // If a session moves in the list between two requests, it is on both pages, so remove the duplicate.
  const sessionsById = new Map(items.map((session) => [session.session_id, session]));
  const sessions = [...sessionsById.values()];
  return { conference, venues, items: sessions, next_page_token: nextToken, pages };
}

/** Loads a conference for its organizers, with as many pages of sessions as the URL says. */
export function useManagedConference(slug: string) {
  const wantedPages = useWantedPages();
  const list = useLoadedList(
    slug,
    async (loaded?: ManagedConference): Promise<ManagedConference> => {
      if (!loaded) return readConference(slug, wantedPages);
      const { conference, next_page_token, pages } = loaded;
      const nextPage = await readSessions(conference.conference_id, next_page_token);
      return { ...loaded, ...nextPage, pages: pages + 1 };
    },
    ({ session_id }) => session_id,
  );
  useNotedPages(list.value?.pages);

  /** When the user goes back or forward, the URL may ask for a different number of pages. */
  const loadWantedPages = useEffectEvent(() => {
    if (!list.value) return;
    const { pages, next_page_token } = list.value;
    if (pages > wantedPages || (pages < wantedPages && next_page_token)) void list.reload();
  });
  useEffect(() => loadWantedPages(), [wantedPages]);
  return list;
}
