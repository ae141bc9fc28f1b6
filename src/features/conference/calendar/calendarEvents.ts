import type { CalendarEvent, CalendarType } from '@schedule-x/calendar';
import { Temporal } from 'temporal-polyfill';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { type SessionState, sessionState } from '../sessionState.ts';

/**
 * Status by which the calendar colours and filters sessions. A session still counts as live while its summary is being
 * written.
 */
export type CalendarStatus = Exclude<SessionState, 'processing'>;

export const calendarStatuses: CalendarStatus[] = ['done', 'live', 'upcoming'];

const assumedMinutes = 45;

export const calendarStatusOf = (session: ConferenceSessionRecord): CalendarStatus =>
  sessionState(session) as CalendarStatus;

/** Returns the room of a session, or an empty string without a room. */
export const roomOf = ({ room = '' }: ConferenceSessionRecord): string => room.trim();

/** Converts a time to the given time zone, without seconds. */
const zonedTime = (time: string, timeZone: string): Temporal.ZonedDateTime =>
  Temporal.ZonedDateTime.from({ timeZone, ...wallClockParts(time, timeZone)! });

/** Moves an end at midnight one minute back. Otherwise the calendar would show the session on the next day, too. */
function withinDay(start: Temporal.ZonedDateTime, end: Temporal.ZonedDateTime) {
  const isMidnight = end.hour === 0 && end.minute === 0 && !end.equals(start);
  return isMidnight ? end.subtract({ minutes: 1 }) : end;
}

/** Returns the HTML of a session for views without a scale of hours, such as the month. */
function contentIn(grid: 'month-grid' | 'date-grid', session: ConferenceSessionRecord): string {
  const time = document.createElement('span');
  time.className = `sx__${grid}-event-time`;
  time.textContent = formatTimeOfDay(session.starts_at);
  const name = document.createElement('span');
  name.className = `sx__${grid}-event-title`;
  name.textContent = session.title;
  return `${time.outerHTML} ${name.outerHTML}`;
}

/** Height of an hour in the calendar, in pixels. */
export const hourHeight = 72;
const [lineHeight, padding] = [18, 8];

/** Returns the HTML of a session for views with a scale of hours: the lines of the title that fit, and the room. */
function contentInTime({ title, room, track }: ConferenceSessionRecord, minutes: number): string {
  const lines = Math.floor(((minutes / 60) * hourHeight - padding) / lineHeight);
  const name = document.createElement('div');
  name.className = 'sx__time-grid-event-title';
  name.style.setProperty('-webkit-line-clamp', String(Math.max(1, lines)));
  name.textContent = title;
  const location = document.createElement('div');
  location.textContent = room || track || '';
  return name.outerHTML + location.outerHTML;
}

export function toCalendarEvent(session: ConferenceSessionRecord, timeZone: string): CalendarEvent {
  const { session_id, title, description, starts_at, ends_at } = session;
  const start = zonedTime(starts_at, timeZone);
  const end = ends_at ? zonedTime(ends_at, timeZone) : start.add({ minutes: assumedMinutes });
  return {
    id: session_id,
    title,
    description,
    start,
    end: withinDay(start, end),
    calendarId: calendarStatusOf(session),
    _customContent: {
      timeGrid: contentInTime(session, start.until(end).total('minutes')),
      monthGrid: contentIn('month-grid', session),
      dateGrid: `<span class="sx__date-grid-event-text">${contentIn('date-grid', session)}</span>`,
    },
    _options: { disableDND: true, disableResize: true },
  };
}

const tinted = (color: string, percent: number) =>
  `color-mix(in srgb, rgb(var(--vl-${color})) ${percent}%, rgb(var(--vl-panel)))`;

/** Returns the colours of a session that is over or live. The background is a light tint of the same colour. */
const colored = (name: CalendarStatus, color: string, text: string): CalendarType => ({
  colorName: name,
  lightColors: {
    main: `rgb(var(--vl-${color}))`,
    container: tinted(color, 10),
    onContainer: `rgb(var(--vl-${text}))`,
  },
  darkColors: {
    main: `rgb(var(--vl-${color}))`,
    container: tinted(color, 18),
    onContainer: 'rgb(var(--vl-ink))',
  },
});

const plain = {
  main: 'rgb(var(--vl-line-strong))',
  container: 'rgb(var(--vl-surface))',
  onContainer: 'rgb(var(--vl-ink))',
};

export const statusCalendars: Record<CalendarStatus, CalendarType> = {
  done: colored('done', 'accent', 'accent-dark'),
  live: colored('live', 'danger', 'danger'),
  upcoming: { colorName: 'upcoming', lightColors: plain, darkColors: plain },
};
