import { useEffect, useEffectEvent } from 'react';
import { useOwnConferences } from '#features/conference/ownConferences.ts';
import { useNotedPages, useWantedPages } from '#features/conference/usePagesInAddress.ts';
import { reachesPresent } from '#features/conference/schedule.ts';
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
  /** As many of its sessions as have been read. */
  items: ConferenceSessionRecord[];
  next_page_token: string;
  /** How many parts of them that are. */
  pages: number;
}

const readSessions = (conferenceId: number, page_token?: string) =>
  programmeApi.listOrganizerConferenceSessions(conferenceId, { limit: pageSize, page_token });

async function readConference(slug: string, wantedPages: number): Promise<ManagedConference> {
  const known = await findOwnConference(slug);
  const { conference_id } = known;
  const [{ conference, venues }, { items, nextToken, pages }] = await Promise.all([
    organizerApi.getOrganizerConference(conference_id),
    collectUntil(
      (page_token) => readSessions(conference_id, page_token),
      (read, parts) => parts >= wantedPages && reachesPresent(known, read),
    ),
  ]);
  useOwnConferences.getState().put(conference);
  // A session that moves while the parts are read is in two of them.
  const each = new Map(items.map((session) => [session.session_id, session]));
  return { conference, venues, items: [...each.values()], next_page_token: nextToken, pages };
}

/** A conference as its organizers see it, with as many of its sessions as the address asks for. */
export function useManagedConference(slug: string) {
  const wantedPages = useWantedPages();
  const list = useLoadedList(
    slug,
    async (known?: ManagedConference): Promise<ManagedConference> => {
      if (!known) return readConference(slug, wantedPages);
      const { conference, next_page_token, pages } = known;
      const next = await readSessions(conference.conference_id, next_page_token);
      return { ...known, ...next, pages: pages + 1 };
    },
    ({ session_id }) => session_id,
  );
  useNotedPages(list.value?.pages);

  /** On the way back and forth, the address asks for fewer and for more. */
  const readOthers = useEffectEvent(() => {
    const { pages, next_page_token } = list.value ?? { pages: wantedPages };
    if (pages > wantedPages || (pages < wantedPages && next_page_token)) void list.reload();
  });
  useEffect(() => readOthers(), [wantedPages]);
  return list;
}
