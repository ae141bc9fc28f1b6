import { useRef, useState } from 'react';
import { formatDayTitle } from '#i18n/dates.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ScheduleEvent } from '../schedule.ts';
import { ScheduleRow } from './ScheduleRow.tsx';
import { dayToBeginWith, schedulesByDay } from './schedulesByDay.ts';

interface ScheduleDaysProps {
  events: readonly ScheduleEvent[];
  /** A change is being saved. */
  busy: boolean;
  /** A form above them keeps its place. Else the page begins with today. */
  isFormOpen: boolean;
  /** The appointment that was worked on last. */
  shownId?: string;
  onStatus: (event: ScheduleEvent, status: ScheduleEvent['status']) => void;
  onEdit: (event: ScheduleEvent) => void;
  onRemove: (event: ScheduleEvent) => void;
}

/** Where the day is in sight anyway, nothing is moved out of view for it. */
function beginHere(day: HTMLElement | null): void {
  if (day && day.getBoundingClientRect().top > innerHeight * 0.8) day.scrollIntoView();
}
const showHere = (row: HTMLElement | null) => row?.scrollIntoView({ block: 'center' });

/** All appointments, a list for each day. What is over can be found above what is to come. */
export function ScheduleDays({ events, busy, isFormOpen, shownId, ...actions }: ScheduleDaysProps) {
  const days = schedulesByDay(events);
  const [firstDay] = useState(() =>
    isFormOpen ? undefined : dayToBeginWith(days, isoDayKey(new Date())),
  );

  const list = useRef<HTMLDivElement>(null);
  useFocusBesideRemoved(list);

  const sections = days.map((day) => {
    const headingId = `schedule-${day.key}`;
    return (
      <div key={day.key} ref={day.key === firstDay ? beginHere : undefined}>
        <PageSection labelledBy={headingId} title={formatDayTitle(day.events[0]!.content.start_at)}>
          <ul aria-labelledby={headingId} className="divide-y divide-line">
            {day.events.map((event) => (
              <ScheduleRow
                key={event.schedule_id}
                ref={event.schedule_id === shownId ? showHere : undefined}
                event={event}
                busy={busy}
                onStatus={(status) => actions.onStatus(event, status)}
                onEdit={() => actions.onEdit(event)}
                onRemove={() => actions.onRemove(event)}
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
