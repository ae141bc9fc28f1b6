import type { CalendarEvent, CalendarType } from '@schedule-x/calendar';
import { Temporal } from 'temporal-polyfill';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';
import { type SessionState, sessionState } from '../sessionState.ts';

/** While the minutes are written, a session is still shown as live. */
export type CalendarStatus = Exclude<SessionState, 'processing'>;

export const calendarStatuses: CalendarStatus[] = ['done', 'live', 'upcoming'];

const assumedMinutes = 45;

export const calendarStatusOf = (session: ConferenceSessionRecord): CalendarStatus =>
  sessionState(session) as CalendarStatus;

/** Empty for the sessions without a room, which are filtered together. */
export const roomOf = ({ room = '' }: ConferenceSessionRecord): string => room.trim();

/** To the minute. */
const zonedTime = (time: string, timeZone: string): Temporal.ZonedDateTime =>
  Temporal.ZonedDateTime.from({ timeZone, ...wallClockParts(time, timeZone)! });

/** The grid gives midnight to the day that begins with it, and would show the session on both. */
function withinDay(start: Temporal.ZonedDateTime, end: Temporal.ZonedDateTime) {
  const isMidnight = end.hour === 0 && end.minute === 0 && !end.equals(start);
  return isMidnight ? end.subtract({ minutes: 1 }) : end;
}

/** As a grid of days shows it. The grid itself would write the time as the browser does, not as we do. */
function contentIn(grid: 'month-grid' | 'date-grid', session: ConferenceSessionRecord): string {
  const time = document.createElement('span');
  time.className = `sx__${grid}-event-time`;
  time.textContent = formatTimeOfDay(session.starts_at);
  const name = document.createElement('span');
  name.className = `sx__${grid}-event-title`;
  name.textContent = session.title;
  return `${time.outerHTML} ${name.outerHTML}`;
}

/** In pixels, as are a line of text and what an event keeps free around its own. */
export const hourHeight = 72;
const [lineHeight, padding] = [18, 8];

/** As many lines of the name as there is time for, and then the place. The grid itself would cut a name off unseen. */
function contentInTime({ title, room, track }: ConferenceSessionRecord, minutes: number): string {
  const lines = Math.floor(((minutes / 60) * hourHeight - padding) / lineHeight);
  const name = document.createElement('div');
  name.className = 'sx__time-grid-event-title';
  name.style.setProperty('-webkit-line-clamp', String(Math.max(1, lines)));
  name.textContent = title;
  const place = document.createElement('div');
  place.textContent = room || track || '';
  return name.outerHTML + place.outerHTML;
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

/** The looks of a session that is over or live: its colour, with a breath of it behind the text. */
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
