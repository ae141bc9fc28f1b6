/*
 * Keeps the rooms and statuses that the user has switched off, and derives from them both the
 * checkboxes and the remaining sessions. The state names what is hidden, not what is shown, so a
 * room that turns up later is visible at first. A change in a checkbox group replaces its set,
 * which filters the sessions again.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import {
  type CalendarStatus,
  calendarStatuses,
  calendarStatusOf,
  roomOf,
} from './calendarEvents.ts';
import { ConferenceScheduleFilter } from './ConferenceScheduleFilter.tsx';

/**
 * As a set of `never`, this one constant can start both states, although one holds strings and the
 * other statuses.
 */
const nothing: ReadonlySet<never> = new Set();

/** Returns the checkboxes that hide sessions by room and status, and the sessions that remain. */
export function useScheduleFilters(sessions: ConferenceSessionRecord[]): {
  filters: ReactNode;
  shown: ConferenceSessionRecord[];
} {
  const { t } = useTranslation();
  const [hiddenRooms, setHiddenRooms] = useState<ReadonlySet<string>>(nothing);
  const [hiddenStatuses, setHiddenStatuses] = useState<ReadonlySet<CalendarStatus>>(nothing);
  // The memo keeps the same array until an input changes. `useScheduleCalendar` replaces its
  // events for each new array, so a fresh one on every render would cause needless updates.
  const shown = useMemo(
    () =>
      sessions.filter(
        (session) =>
          !hiddenRooms.has(roomOf(session)) && !hiddenStatuses.has(calendarStatusOf(session)),
      ),
    [sessions, hiddenRooms, hiddenStatuses],
  );
  // Taken from all sessions, not from `shown`; otherwise a room would lose its checkbox once
  // hidden.
  const rooms = [...new Set(sessions.map(roomOf))];
  const statusLabels = {
    done: t('conference.minutesReady'),
    live: t('conference.liveBadge'),
    upcoming: t('conference.sessionUpcoming'),
  };
  // If no session has a room, `rooms` is `['']` and the room group is left out. With `['', 'Hall
  // A']` it appears, and the blank entry gets the label for an unassigned venue.
  const filters = (
    <>
      {rooms.some(Boolean) && (
        <ConferenceScheduleFilter
          legend={t('conference.manage.room')}
          items={rooms.map((room) => ({
            value: room,
            label: room || t('conference.manage.unassignedVenue'),
          }))}
          hidden={hiddenRooms}
          onChange={setHiddenRooms}
        />
      )}
      <ConferenceScheduleFilter
        legend={t('conference.manage.statusLabel')}
        items={calendarStatuses.map((status) => ({
          value: status,
          label: statusLabels[status],
          color: status === 'live' ? 'rgb(var(--vl-danger))' : undefined,
        }))}
        hidden={hiddenStatuses}
        onChange={setHiddenStatuses}
      />
    </>
  );
  return { filters, shown };
}
