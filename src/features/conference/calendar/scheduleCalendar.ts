/*
 * Builds a Schedule-X calendar from sessions and hands back the few operations that change it
 * later. Sessions become calendar events on the way in, and the user's choices come back through
 * `onDay` and `onSession` as a day text and a numeric id. The control and events plugins are
 * created first, because the returned functions work through the very instances that the calendar
 * was given. The global polyfill provides `Temporal` to code that expects it on the global object.
 */
import 'temporal-polyfill/global';
import '@schedule-x/theme-default/dist/calendar.css';
import {
  type CalendarConfig,
  createCalendar,
  createViewDay,
  createViewMonthGrid,
  createViewWeek,
} from '@schedule-x/calendar';
import { createCalendarControlsPlugin } from '@schedule-x/calendar-controls';
import { createCurrentTimePlugin } from '@schedule-x/current-time';
import { createEventsServicePlugin } from '@schedule-x/events-service';
import { Temporal } from 'temporal-polyfill';
import { currentLocale } from '#i18n/languages.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { CalendarViewName } from './calendarDates.ts';
import { hourHeight, statusCalendars, toCalendarEvent } from './calendarEvents.ts';

interface ScheduleCalendarOptions {
  timeZone: string;
  view: CalendarViewName;
  /** The day to show, as an `isoDayKey`. */
  day: string;
  sessions: ConferenceSessionRecord[];
  isDark: boolean;
  /** Called whenever the calendar shows another day, even after `goTo`. */
  onDay: (day: string) => void;
  onSession: (sessionId: number) => void;
}

/** Creates the calendar with its views by day, week and month. */
export function createScheduleCalendar({
  timeZone,
  view,
  day,
  sessions,
  isDark,
  onDay,
  onSession,
}: ScheduleCalendarOptions) {
  const controls = createCalendarControlsPlugin();
  const events = createEventsServicePlugin();
  // Both the first events and later ones from `show` pass through here, so they share the time
  // zone fixed at creation. Another time zone needs a new calendar.
  const eventsOf = (shown: ConferenceSessionRecord[]) =>
    shown.map((session) => toCalendarEvent(session, timeZone));
  const config: CalendarConfig = {
    views: [createViewDay(), createViewWeek(), createViewMonthGrid()],
    defaultView: view,
    selectedDate: Temporal.PlainDate.from(day),
    locale: currentLocale(),
    timezone: timeZone as CalendarConfig['timezone'],
    firstDayOfWeek: 1,
    dayBoundaries: { start: '00:00', end: '24:00' },
    weekOptions: {
      gridHeight: 24 * hourHeight,
      nDays: 7,
      eventWidth: 95,
      timeAxisFormatOptions: { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' },
      eventOverlap: false,
      gridStep: 60,
    },
    monthGridOptions: { nEventsPerDay: 4 },
    calendars: statusCalendars,
    events: eventsOf(sessions),
    isDark,
    callbacks: {
      // Without this, the library would change the user's view on small screens.
      isCalendarSmall: () => false,
      onSelectedDateUpdate: (date) => onDay(date.toString()),
      // `PlainDate` turns into text such as 2025-03-09, the form that `goTo` accepts, so a
      // reported day can be passed straight back.
      onClickDate: (date) => onDay(date.toString()),
      onEventClick: ({ id }) => onSession(Number(id)),
    },
  };
  const calendar = createCalendar(config, [
    controls,
    events,
    createCurrentTimePlugin({ fullWeekWidth: true }),
  ]);
  return {
    calendar,
    // `PlainDate.from` throws if the text isn't a valid ISO date.
    goTo: (to: string) => controls.setDate(Temporal.PlainDate.from(to)),
    setLocale: (locale: string) => controls.setLocale(locale),
    setView: (name: CalendarViewName) => controls.setView(name),
    // `set` replaces all events, so `shown` must be the full list and not just what was added.
    show: (shown: ConferenceSessionRecord[]) => events.set(eventsOf(shown)),
  };
}

export type ScheduleCalendar = ReturnType<typeof createScheduleCalendar>;
