import './calendar.css';
import { AnimatePresence } from 'motion/react';
import { useMemo, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { ChevronLeftIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import type { ConferenceDay } from '../schedule.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import { type CalendarViewName, formatCalendarHeading, stepFrom } from './calendarDates.ts';
import {
  type CalendarStatus,
  calendarStatuses,
  calendarStatusOf,
  roomOf,
} from './calendarEvents.ts';
import { ConferenceMiniMonth } from './ConferenceMiniMonth.tsx';
import { ConferenceScheduleFilter } from './ConferenceScheduleFilter.tsx';
import { ConferenceSessionPeek } from './ConferenceSessionPeek.tsx';
import { useScheduleCalendar } from './useScheduleCalendar.ts';

interface ConferenceCalendarViewProps {
  slug: string;
  days: ConferenceDay[];
  /** The day that the page shows, as an `isoDayKey`. */
  dayKey: string;
  onSelectDay: (key: string) => void;
}

const nothing: ReadonlySet<never> = new Set();

/** Returns when the first session of a day starts, or the current time if there is none. */
function firstStart(days: ConferenceDay[], dayKey: string): Date {
  const first = days.find(({ key }) => key === dayKey)?.sessions[0];
  return first ? new Date(first.starts_at) : new Date();
}

/** Shows the whole programme in a calendar, by day, week or month. */
export function ConferenceCalendarView({
  slug,
  days,
  dayKey,
  onSelectDay,
}: ConferenceCalendarViewProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const linkTo = useConferenceLink();
  const place = useRef<HTMLDivElement>(null);
  const [opensAt] = useState(() => firstStart(days, dayKey));
  const [view, setView] = useState<CalendarViewName>(() =>
    window.matchMedia('(min-width: 768px)').matches ? 'week' : 'day',
  );
  const [focused, setFocused] = useState(dayKey);
  const [month, setMonth] = useState(() => dateOfIsoDayKey(dayKey)!);
  const [hiddenRooms, setHiddenRooms] = useState<ReadonlySet<string>>(nothing);
  const [hiddenStatuses, setHiddenStatuses] = useState<ReadonlySet<CalendarStatus>>(nothing);
  const [peek, setPeek] = useState<{ sessionId: number; anchor: HTMLElement }>();

  const sessions = useMemo(() => days.flatMap((day) => day.sessions), [days]);
  const shown = useMemo(
    () =>
      sessions.filter(
        (session) =>
          !hiddenRooms.has(roomOf(session)) && !hiddenStatuses.has(calendarStatusOf(session)),
      ),
    [sessions, hiddenRooms, hiddenStatuses],
  );
  const rooms = [...new Set(sessions.map(roomOf))];

  // The page's day at the last render. When the page changes its day, the calendar follows.
  const [pageDay, setPageDay] = useState(dayKey);
  if (pageDay !== dayKey) {
    setPageDay(dayKey);
    focus(dayKey);
  }

  useScheduleCalendar(place, {
    view,
    day: focused,
    sessions: shown,
    opensAt,
    // The calendar calls this function even for a day that this component has set.
    onDay(key) {
      if (key !== focused) goTo(key);
    },
    onSession: openPeek,
  });

  function focus(key: string) {
    setPeek(undefined);
    setFocused(key);
    setMonth(dateOfIsoDayKey(key)!);
  }

  /** Shows a day in the calendar. The page changes its own day only if that day has sessions. */
  function goTo(key: string) {
    focus(key);
    if (days.some((day) => day.key === key)) onSelectDay(key);
  }

  function openPeek(sessionId: number) {
    const anchor = place.current!.querySelector<HTMLElement>(`[data-event-id="${sessionId}"]`);
    if (anchor) setPeek(peek?.sessionId === sessionId ? undefined : { sessionId, anchor });
    else {
      const { to, state } = linkTo(appRoutes.conferenceSession(slug, sessionId));
      void navigate(to, { state });
    }
  }

  const focusedDate = dateOfIsoDayKey(focused)!;
  const step = (direction: 1 | -1) => goTo(isoDayKey(stepFrom(focusedDate, view, direction)));
  const peeked = peek && shown.find(({ session_id }) => session_id === peek.sessionId);
  const statusLabels = {
    done: t('conference.minutesReady'),
    live: t('conference.liveBadge'),
    upcoming: t('conference.sessionUpcoming'),
  };
  return (
    <div className="vl-conference-calendar">
      <aside>
        <ConferenceMiniMonth
          month={month}
          onMonthChange={setMonth}
          activeDay={focused}
          conferenceDays={new Set(days.map(({ key }) => key))}
          onSelect={goTo}
        />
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
      </aside>
      <div className="min-w-0">
        <div className="vl-conference-calendar__toolbar">
          <Button variant="outline" size="sm" onClick={() => goTo(isoDayKey(new Date()))}>
            {t('datetime.today')}
          </Button>
          <IconButton
            className="vl-cal-turn vl-reach"
            aria-label={t('conference.prevDay')}
            onClick={() => step(-1)}
          >
            <ChevronLeftIcon size={16} />
          </IconButton>
          <IconButton
            className="vl-cal-turn vl-reach"
            aria-label={t('conference.nextDay')}
            onClick={() => step(1)}
          >
            <ChevronRightIcon size={16} />
          </IconButton>
          <b aria-live="polite">{formatCalendarHeading(focusedDate, view)}</b>
          <SegmentedTabs
            label={t('conference.viewCalendar')}
            value={view}
            onChange={(name) => {
              setPeek(undefined);
              setView(name);
            }}
            sizing="content"
            tabs={[
              { value: 'day', label: t('conference.calendarView.day') },
              { value: 'week', label: t('conference.calendarView.week') },
              { value: 'month-grid', label: t('conference.calendarView.month') },
            ]}
          />
        </div>
        <div ref={place} data-view={view} className="vl-conference-calendar__grid" />
      </div>
      <AnimatePresence>
        {peeked && (
          <ConferenceSessionPeek
            key={peeked.session_id}
            slug={slug}
            session={peeked}
            anchor={peek.anchor}
            onClose={() => setPeek(undefined)}
          />
        )}
      </AnimatePresence>
    </div>
  );
}
