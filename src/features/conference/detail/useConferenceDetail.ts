/*
 * Combines the loaded programme with the filters in the address. Sessions are narrowed by venue,
 * then grouped into days, and the shown day is narrowed by track and search text. Choices are
 * written back to the address instead of local state, and the next render derives the content from
 * there.
 */
import { useEffect, useMemo } from 'react';
import { useLocation } from 'react-router';
import { parsePositiveIntegerParam } from '../positiveInteger.ts';
import { groupConferenceSessionsByDay } from '../schedule.ts';
import { scrollSmoothlyTo } from '../scrollSmoothlyTo.ts';
import { useConferenceQuery } from '../useConferenceQuery.ts';
import { useConferenceSessionProcessing } from '../useConferenceSessionProcessing.ts';
import { useConferenceSessions } from '../useConferenceSessions.ts';
import { matchingSessions, shownDay, tracksOf } from './conferenceWithSessions.ts';

/** Returns the content of a conference's page, filtered by the query of its address. */
export function useConferenceDetail(slug: string) {
  const { query, updateQuery } = useConferenceQuery();
  const programme = useConferenceSessions(slug);
  const { value } = programme;

  const venueId = parsePositiveIntegerParam(query.get('venue'));
  // Keeps the same array while neither the items nor the venue change; otherwise the grouping by
  // day below would run in each render.
  const sessions = useMemo(
    () => (value?.items ?? []).filter(({ venue_id }) => !venueId || venue_id === venueId),
    [value?.items, venueId],
  );
  const days = useMemo(() => groupConferenceSessionsByDay(sessions), [sessions]);
  const day = shownDay(days, query.get('day'));
  const view = query.get('view') === 'calendar' ? ('calendar' as const) : ('list' as const);
  const track = query.get('track') ?? '';
  const search = query.get('q') ?? '';
  // The calendar shows all days and has its own filters, so the filters of the list don't apply.
  const filter = view === 'list' ? { track, search } : { track: '', search: '' };

  const { hash } = useLocation();
  const isLoaded = value !== undefined;
  // The section can't be scrolled to before the content is loaded. Depending on `isLoaded` rather
  // than the value keeps a refresh from scrolling the user back.
  useEffect(() => {
    if (!isLoaded || hash !== '#schedule') return undefined;
    const frame = requestAnimationFrame(() =>
      scrollSmoothlyTo(document.getElementById('schedule'), 'start'),
    );
    return () => cancelAnimationFrame(frame);
  }, [isLoaded, hash]);

  // The tracks come from the day before it is filtered, so choosing one track doesn't remove the
  // others from the choice.
  return {
    programme,
    venueId,
    days,
    day,
    tracks: tracksOf(day?.sessions ?? []),
    track,
    search,
    sessions: matchingSessions(day?.sessions ?? [], filter),
    processing: useConferenceSessionProcessing(sessions, { slug }),
    view,
    // Another day may lack the chosen track, so track and search are cleared.
    selectDay: (key: string) => updateQuery({ day: key, q: null, track: null }),
    // `all` isn't the id of a venue, so it shows the sessions of all venues.
    selectVenue: (id?: number) =>
      updateQuery({ venue: id ? String(id) : 'all', day: null, q: null, track: null }),
    selectTrack: (name: string) => updateQuery({ track: name }),
    // Replaces the history entry, so that typing doesn't add one for each change.
    setSearch: (text: string) => updateQuery({ q: text }, { replace: true }),
    setView: (view: 'list' | 'calendar') => updateQuery({ view }),
  };
}

export type ConferenceDetail = ReturnType<typeof useConferenceDetail>;
