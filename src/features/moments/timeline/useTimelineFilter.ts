import { useDeferredValue, useMemo, useState } from 'react';
import { useSearchParams } from 'react-router';
import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';
import { replaceQueryParam } from '#routing/navigation.ts';
import { dayKey } from '#ui/calendar/dayKey.ts';
import { useToday } from '#ui/environment/newDay.ts';
import type { Moment } from '#models/moments/moment.ts';
import { groupMomentsByDay } from './groupMomentsByDay.ts';
import { dayOf, searchMoments } from './timelineView.ts';

/** What the user looks for in the timeline: words, and a day. */
export function useTimelineFilter(moments: Moment[], summaryTitles: Record<number, string>) {
  const [params, setParams] = useSearchParams();
  const linkedQuery = params.get('q') ?? '';
  const [query, setQuery] = useState(linkedQuery);
  const [knownLink, setKnownLink] = useState(linkedQuery);
  if (knownLink !== linkedQuery) {
    setKnownLink(linkedQuery);
    setQuery(linkedQuery);
  }
  const [selectedDay, setSelectedDay] = useState(() => dateOfIsoDayKey(params.get('day') ?? ''));
  const [calendarOpen, setCalendarOpen] = useState(false);
  const [viewMonth, setViewMonth] = useState(() => new Date());
  function chooseDay(day?: Date) {
    setSelectedDay(day);
    replaceQueryParam('day', day ? isoDayKey(day) : '');
  }
  const selectedKey = selectedDay && dayKey(selectedDay);

  // The field shows a letter at once, also where the list takes a moment longer.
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
  const today = useToday();
  const sections = useMemo(
    () => groupMomentsByDay(visible, dateOfIsoDayKey(today)),
    [visible, today],
  );

  return {
    /** The first of the days that the user looks at. */
    firstDay: calendarOpen ? new Date(viewMonth.getFullYear(), viewMonth.getMonth()) : selectedDay,
    query,
    setQuery,
    clearQuery() {
      setQuery('');
      if (!params.has('q')) return;
      const others = new URLSearchParams(params);
      others.delete('q');
      setParams(others, { replace: true });
    },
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
    /** Names what is shown, as far as the user chose it. */
    scopeKey: `${query.trim().toLowerCase()}|${selectedKey ?? ''}`,
  };
}

export type TimelineFilter = ReturnType<typeof useTimelineFilter>;
