import { useRef, useState } from 'react';
import { formatDayTitle } from '#i18n/dates.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ScheduleEvent } from '../schedule.ts';
import { ScheduleRow, type ScheduleRowProps } from './ScheduleRow.tsx';
import { dayToBeginWith, schedulesByDay } from './schedulesByDay.ts';

interface ScheduleDaysProps extends Pick<ScheduleRowProps, 'confirm' | 'setStatus' | 'remove'> {
  events: readonly ScheduleEvent[];
  /** Whether a form is open above the list. If not, the page scrolls to today. */
  isFormOpen: boolean;
  /** Id of the appointment that was edited last. The page scrolls to this appointment. */
  shownId?: string;
  onEdit: (event: ScheduleEvent) => void;
}

/** Scrolls to a day, unless the day is already visible. */
function scrollToDay(day: HTMLElement | null): void {
  if (day && day.getBoundingClientRect().top > innerHeight * 0.8) day.scrollIntoView();
}
const scrollToRow = (row: HTMLElement | null) => row?.scrollIntoView({ block: 'center' });

/** Lists all appointments by day. Past days are above today. */
export function ScheduleDays({
  events,
  isFormOpen,
  shownId,
  onEdit,
  ...changes
}: ScheduleDaysProps) {
  const days = schedulesByDay(events);
  const [firstDay] = useState(() =>
    isFormOpen ? undefined : dayToBeginWith(days, isoDayKey(new Date())),
  );

  const list = useRef<HTMLDivElement>(null);
  useFocusBesideRemoved(list);

  const sections = days.map((day) => {
    const headingId = `schedule-${day.key}`;
    return (
      <div key={day.key} ref={day.key === firstDay ? scrollToDay : undefined}>
        <PageSection labelledBy={headingId} title={formatDayTitle(day.events[0]!.content.start_at)}>
          <ul aria-labelledby={headingId} className="divide-y divide-line">
            {day.events.map((event) => (
              <ScheduleRow
                key={event.schedule_id}
                ref={event.schedule_id === shownId ? scrollToRow : undefined}
                {...changes}
                event={event}
                onEdit={() => onEdit(event)}
              />
            ))}
          </ul>
        </PageSection>
      </div>
    );
  });
  return (
    <div ref={list} className="contents *:shrink-0">
      {sections}
    </div>
  );
}
