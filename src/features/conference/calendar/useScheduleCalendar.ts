import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { clamp } from '#base/clamp.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import type { CalendarViewName } from './calendarDates.ts';
import { createScheduleCalendar, type ScheduleCalendar } from './scheduleCalendar.ts';

/** Position of the wanted time after scrolling, as a fraction of the visible height. */
const lead = 0.32;
const patienceMs = 3000;

/**
 * Scrolls to the line of the current time or, without that line, to the given time. Returns false if the calendar isn't
 * drawn yet.
 */
function scrollGrid(view: HTMLElement, time: Date): boolean {
  const grid = view.querySelector<HTMLElement>('.sx__view-container');
  if (!grid || grid.scrollHeight <= grid.clientHeight) return false;
  const line = grid.querySelector(
    '.sx__current-time-indicator-full-week, .sx__current-time-indicator',
  );
  const partOfDay = (time.getHours() * 60 + time.getMinutes()) / (24 * 60);
  const scrollTop = line
    ? line.getBoundingClientRect().top - grid.getBoundingClientRect().top + grid.scrollTop
    : partOfDay * grid.scrollHeight;
  const top = clamp(scrollTop - lead * grid.clientHeight, 0, grid.scrollHeight - grid.clientHeight);
  grid.scrollTo({ top, behavior: 'instant' });
  return true;
}

/** Scrolls to the current or given time as soon as the calendar is drawn. Returns a function that stops waiting. */
function scrollCalendarToTime(view: HTMLElement, time: Date): () => void {
  if (scrollGrid(view, time)) return () => {};
  let frame = 0;
  const drawing = new MutationObserver(() => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => {
      if (scrollGrid(view, time)) stop();
    });
  });
  const timer = setTimeout(stop, patienceMs);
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
  /** The day to show, as an `isoDayKey`. */
  day: string;
  sessions: ConferenceSessionRecord[];
  /** Time to scroll to if the calendar doesn't show today. */
  opensAt: Date;
  /** Called whenever the calendar shows another day, even a day that the page has set. */
  onDay: (day: string) => void;
  onSession: (sessionId: number) => void;
}

/** Renders the calendar into an element, and updates it when the page changes. */
export function useScheduleCalendar(
  place: RefObject<HTMLElement | null>,
  { view, day, sessions, opensAt, onDay, onSession }: ScheduleCalendarInput,
): void {
  const { appearance } = useSkinContext();
  const { language } = useTranslation();
  const grid = useRef<ScheduleCalendar>(undefined);
  const reportDay = useEffectEvent(onDay);
  const reportSession = useEffectEvent(onSession);
  const create = useEffectEvent(() =>
    createScheduleCalendar({
      timeZone: deviceTimeZone(),
      view,
      day,
      sessions,
      isDark: appearance === 'dark',
      onDay: (chosen) => reportDay(chosen),
      onSession: (sessionId) => reportSession(sessionId),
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
