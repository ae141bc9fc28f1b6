import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import type { ConferenceSessionRecord } from '#records/conferences/session.ts';
import { deviceTimeZone } from '#texts/deviceTimeZone.ts';
import { currentLocale } from '#texts/languages.ts';
import { useTranslation } from '#texts/texts.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import type { CalendarViewName } from './calendarDates.ts';
import { createScheduleCalendar, type ScheduleCalendar } from './scheduleCalendar.ts';
import { scrollCalendarToTime } from './scrollToTime.ts';

interface ScheduleCalendarInput {
  view: CalendarViewName;
  /** An `isoDayKey`. */
  day: string;
  sessions: ConferenceSessionRecord[];
  /** Where the grid opens when the present time is not in it. */
  opensAt: Date;
  /** The user has gone to another day within the grid. */
  onDay: (day: string) => void;
  onSession: (sessionId: number) => void;
}

/** Draws the grid into an element, and keeps it at what the page shows. */
export function useScheduleCalendar(
  place: RefObject<HTMLElement | null>,
  { view, day, sessions, opensAt, onDay, onSession }: ScheduleCalendarInput,
): void {
  const { appearance } = useSkinContext();
  const { language } = useTranslation();
  const grid = useRef<ScheduleCalendar>(undefined);
  const tellDay = useEffectEvent(onDay);
  const tellSession = useEffectEvent(onSession);
  const create = useEffectEvent(() =>
    createScheduleCalendar({
      timeZone: deviceTimeZone(),
      view,
      day,
      sessions,
      isDark: appearance === 'dark',
      onDay: (chosen) => tellDay(chosen),
      onSession: (sessionId) => tellSession(sessionId),
    }),
  );

  useEffect(() => {
    const created = create();
    grid.current = created;
    created.calendar.render(place.current!);
    return () => created.calendar.destroy();
  }, [place]);
  useEffect(() => grid.current!.calendar.setTheme(appearance), [appearance]);
  useEffect(() => grid.current!.setLocale(currentLocale()), [language]);
  useEffect(() => grid.current!.show(sessions), [sessions]);
  useEffect(() => grid.current!.setView(view), [view]);
  useEffect(() => grid.current!.goTo(day), [day]);
  useEffect(() => scrollCalendarToTime(place.current!, opensAt), [place, opensAt, view, day]);
}
