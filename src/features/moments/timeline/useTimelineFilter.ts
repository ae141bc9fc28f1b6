import { useDeferredValue, useMemo, useState } from 'react';
import { useSearchParams } from 'react-router';
import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';
import type { Moment } from '#models/moments/moment.ts';
import { replaceQueryParam } from '#routing/navigation.ts';
import { dayKey } from '#ui/calendar/dayKey.ts';
import { groupMomentsByDay } from './groupMomentsByDay.ts';
import { dayOf, searchMoments } from './timelineView.ts';

/** Manages the search and the selected day of the timeline. */
export function useTimelineFilter(moments: Moment[], summaryTitles: Record<number, string>) {
  const [params] = useSearchParams();
  const linkedQuery = params.get('q') ?? '';
  const [query, setQuery] = useState(linkedQuery);
  const [knownLink, setKnownLink] = useState(linkedQuery);
  if (knownLink !== linkedQuery) {
    setKnownLink(linkedQuery);
    setQuery(linkedQuery);
  }
  function search(words: string) {
    setQuery(words);
    // Remove the query from the URL, so that it doesn't return when the user navigates back.
    if (!words) replaceQueryParam('q', '');
  }
  const [selectedDay, setSelectedDay] = useState(() => dateOfIsoDayKey(params.get('day') ?? ''));
  const [calendarOpen, setCalendarOpen] = useState(false);
  const [viewMonth, setViewMonth] = useState(() => new Date());
  function chooseDay(day?: Date) {
    setSelectedDay(day);
    replaceQueryParam('day', day ? isoDayKey(day) : '');
  }
  const selectedKey = selectedDay && dayKey(selectedDay);

  // Filter with a deferred value, so that typing stays fast in a long list.
  const sought = useDeferredValue(query);
  const found = useMemo(
    () => searchMoments(moments, summaryTitles, sought),
    [moments, summaryTitles, sought],
  );
  const markedDays = useMemo(() => new Set(found.map(dayOf)), [found]);
  const visible = useMemo(
    () => (selectedKey ? found.filter((moment) => dayOf(moment) === selectedKey) : found),
    [found, selectedKey],
  );
  const sections = useMemo(() => groupMomentsByDay(visible), [visible]);

  return {
    /** The earliest day that must be loaded: the selected day, or the first day of the month in the open calendar. */
    firstDay: calendarOpen ? new Date(viewMonth.getFullYear(), viewMonth.getMonth()) : selectedDay,
    query,
    setQuery: search,
    clearQuery: () => search(''),
    selectedDay,
    selectedKey,
    selectDay(day: Date) {
      chooseDay(day);
      setCalendarOpen(false);
    },
    clearDay: () => chooseDay(),
    calendarOpen,
    toggleCalendar() {
      if (!calendarOpen) setViewMonth(selectedDay ?? new Date());
      setCalendarOpen(!calendarOpen);
    },
    closeCalendar: () => setCalendarOpen(false),
    viewMonth,
    setViewMonth,
    markedDays,
    visible,
    sections,
    /** Identifies the current query and day. When this key changes, the selection of moments is cleared. */
    scopeKey: `${query.trim().toLowerCase()}|${selectedKey ?? ''}`,
  };
}

export type TimelineFilter = ReturnType<typeof useTimelineFilter>;
