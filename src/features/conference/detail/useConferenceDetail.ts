import { useCallback, useEffect, useMemo, useRef, useLayoutEffect } from 'react';
import { useLocation } from 'react-router';
import { keepEqualParts } from '#base/keepEqualParts.ts';
import { conferenceApi } from '#records/conferences/api.ts';
import { collectPages } from '#transport/calls/pages.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import { bringIntoView } from '../bringIntoView.ts';
import { parsePositiveIntegerParam } from '../positiveInteger.ts';
import { groupConferenceSessionsByDay } from '../schedule.ts';
import { usePolling } from '../session/usePolling.ts';
import { useConferenceQuery } from '../useConferenceQuery.ts';
import { useConferenceSessionProcessing } from '../useConferenceSessionProcessing.ts';
import { matchingSessions, type Programme, shownDay, tracksOf } from './programme.ts';

const refreshInterval = 5000;

const readSessions = (slug: string, page_token: string) =>
  conferenceApi.listConferenceSessions(slug, { limit: 50, page_token });

/** The conference as it is now, with as many parts of its sessions. */
async function readProgramme(slug: string, wantedParts = 1): Promise<Programme> {
  const { sessions, sessions_next_page_token, ...page } = await conferenceApi.getConference(slug);
  const { items, nextToken, pages } = await collectPages(
    async (page_token) =>
      page_token
        ? readSessions(slug, page_token)
        : { items: sessions, next_page_token: sessions_next_page_token },
    wantedParts,
  );
  // A session that moves while the parts are read is in two of them.
  const each = new Map(items.map((session) => [session.session_id, session]));
  return { ...page, items: [...each.values()], next_page_token: nextToken, parts: pages };
}

/** The programme, which stays true while sessions begin and end. */
function useProgramme(slug: string) {
  const list = useLoadedList(
    slug,
    async (known?: Programme): Promise<Programme> => {
      if (!known) return readProgramme(slug);
      const further = await readSessions(slug, known.next_page_token);
      return { ...known, ...further, parts: known.parts + 1 };
    },
    ({ session_id }) => session_id,
  );

  const latest = useRef(list);
  useLayoutEffect(() => void (latest.current = list));
  const refresh = useCallback(async () => {
    const known = latest.current.value;
    if (!known) return;
    const fresh = await readProgramme(slug, known.parts);
    const { value, loading, more, change } = latest.current;
    // The user has gone on to another conference, or to more sessions of this one.
    if (value !== known || loading || more.loading) return;
    change(() => keepEqualParts(known, fresh));
  }, [slug]);
  const isChanging = list.value?.items.some(({ live, has_minutes }) => live || !has_minutes);
  usePolling(isChanging ? refreshInterval : undefined, refresh);
  return list;
}

/** What the page of a conference shows, as its address asks for it. */
export function useConferenceDetail(slug: string) {
  const { query, updateQuery } = useConferenceQuery();
  const programme = useProgramme(slug);
  const { value } = programme;

  const venueId = parsePositiveIntegerParam(query.get('venue'));
  const sessions = useMemo(
    () => (value?.items ?? []).filter(({ venue_id }) => !venueId || venue_id === venueId),
    [value?.items, venueId],
  );
  const days = useMemo(() => groupConferenceSessionsByDay(sessions), [sessions]);
  const day = shownDay(days, query.get('day'));
  const track = query.get('track') ?? '';
  const search = query.get('q') ?? '';

  const { hash } = useLocation();
  const isThere = value !== undefined;
  useEffect(() => {
    if (!isThere || hash !== '#schedule') return undefined;
    const frame = requestAnimationFrame(() =>
      bringIntoView(document.getElementById('schedule'), 'start'),
    );
    return () => cancelAnimationFrame(frame);
  }, [isThere, hash]);

  return {
    programme,
    venueId,
    days,
    day,
    tracks: tracksOf(day?.sessions ?? []),
    track,
    search,
    sessions: matchingSessions(day?.sessions ?? [], { track, search }),
    processing: useConferenceSessionProcessing(sessions, { slug }),
    view: query.get('view') === 'calendar' ? ('calendar' as const) : ('list' as const),
    selectDay: (key: string) => updateQuery({ day: key, q: null, track: null }),
    selectVenue: (id?: number) =>
      updateQuery({ venue: id ? String(id) : 'all', day: null, q: null, track: null }),
    selectTrack: (name: string) => updateQuery({ track: name }),
    setSearch: (text: string) => updateQuery({ q: text }, true),
    setView: (view: 'list' | 'calendar') => updateQuery({ view }),
  };
}

export type ConferenceDetail = ReturnType<typeof useConferenceDetail>;
