import './calendar.css';
import { AnimatePresence } from 'motion/react';
import { useMemo, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { dateOfIsoDayKey, isoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { ChevronLeftIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import type { ConferenceDay } from '../schedule.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import { type CalendarViewName, formatCalendarHeading, stepFrom } from './calendarDates.ts';
import { ConferenceMiniMonth } from './ConferenceMiniMonth.tsx';
import { ConferenceSessionPeek } from './ConferenceSessionPeek.tsx';
import { useScheduleCalendar } from './useScheduleCalendar.ts';
import { useScheduleFilters } from './useScheduleFilters.tsx';

interface ConferenceCalendarViewProps {
  slug: string;
  days: ConferenceDay[];
  /** The day that the page shows, as an `isoDayKey`. */
  dayKey: string;
  onSelectDay: (key: string) => void;
}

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
  const calendar = useRef<HTMLDivElement>(null);
  const [opensAt] = useState(() => firstStart(days, dayKey));
  const [view, setView] = useState<CalendarViewName>(() =>
    window.matchMedia('(min-width: 768px)').matches ? 'week' : 'day',
  );
  /** The day that the calendar shows. It may have no sessions, unlike the day of the page. */
  const [day, setDay] = useState(dayKey);
  /** A date in the month of the small calendar, in which the user can turn the pages without choosing a day. */
  const [month, setMonth] = useState(() => dateOfIsoDayKey(dayKey)!);
  const [peek, setPeek] = useState<{ sessionId: number; anchor: HTMLElement }>();
  const sessions = useMemo(() => days.flatMap((each) => each.sessions), [days]);
  const { filters, shown } = useScheduleFilters(sessions);

  function showDay(key: string) {
    setPeek(undefined);
    setDay(key);
    setMonth(dateOfIsoDayKey(key)!);
  }
  useOnChange(dayKey, () => showDay(dayKey));

  /** Shows a day in the calendar. The page changes its own day only if that day has sessions. */
  function chooseDay(key: string) {
    showDay(key);
    if (days.some((each) => each.key === key)) onSelectDay(key);
  }

  useScheduleCalendar(calendar, {
    view,
    day,
    sessions: shown,
    opensAt,
    // The calendar calls this function even for a day that this component has set.
    onDay(key) {
      if (key !== day) chooseDay(key);
    },
    onSession: openPeek,
  });

  function openPeek(sessionId: number) {
    const anchor = calendar.current!.querySelector<HTMLElement>(`[data-event-id="${sessionId}"]`);
    if (anchor) setPeek(peek?.sessionId === sessionId ? undefined : { sessionId, anchor });
    else {
      const { to, state } = linkTo(appRoutes.conferenceSession(slug, sessionId));
      void navigate(to, { state });
    }
  }

  const date = dateOfIsoDayKey(day)!;
  const step = (direction: 1 | -1) => chooseDay(isoDayKey(stepFrom(date, view, direction)));
  const peeked = peek && shown.find(({ session_id }) => session_id === peek.sessionId);
  return (
    <div className="vl-conference-calendar">
      <aside>
        <ConferenceMiniMonth
          month={month}
          onMonthChange={setMonth}
          activeDay={day}
          conferenceDays={new Set(days.map(({ key }) => key))}
          onSelect={chooseDay}
        />
        {filters}
      </aside>
      <div className="min-w-0">
        <div className="vl-conference-calendar__toolbar">
          <Button variant="outline" size="sm" onClick={() => chooseDay(isoDayKey(new Date()))}>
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
          <b aria-live="polite">{formatCalendarHeading(date, view)}</b>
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
        <div ref={calendar} data-view={view} className="vl-conference-calendar__grid" />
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
