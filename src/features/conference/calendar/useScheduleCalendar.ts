import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { clamp } from '#base/clamp.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import type { CalendarViewName } from './calendarDates.ts';
import { createScheduleCalendar, type ScheduleCalendar } from './scheduleCalendar.ts';

/** How far below the upper edge the time stands, as a part of what is seen. */
const lead = 0.32;
const patience = 3000;

/** Tells whether the grid was there to be scrolled. */
function scrollGrid(view: HTMLElement, time: Date): boolean {
  const grid = view.querySelector<HTMLElement>('.sx__view-container');
  if (!grid || grid.scrollHeight <= grid.clientHeight) return false;
  const line = grid.querySelector(
    '.sx__current-time-indicator-full-week, .sx__current-time-indicator',
  );
  const partOfDay = (time.getHours() * 60 + time.getMinutes()) / (24 * 60);
  const place = line
    ? line.getBoundingClientRect().top - grid.getBoundingClientRect().top + grid.scrollTop
    : partOfDay * grid.scrollHeight;
  const top = clamp(place - lead * grid.clientHeight, 0, grid.scrollHeight - grid.clientHeight);
  grid.scrollTo({ top, behavior: 'instant' });
  return true;
}

/** Shows the present time, or else the time given, as soon as the grid is drawn. Gives back what ends the wait for it. */
function scrollCalendarToTime(view: HTMLElement, time: Date): () => void {
  if (scrollGrid(view, time)) return () => {};
  let frame = 0;
  const drawing = new MutationObserver(() => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => {
      if (scrollGrid(view, time)) stop();
    });
  });
  const timer = setTimeout(stop, patience);
  function stop() {
    drawing.disconnect();
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  }
  drawing.observe(view, { childList: true, subtree: true });
  return stop;
}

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
