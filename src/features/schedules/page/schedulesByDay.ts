import { isoDayKey } from '#i18n/isoDayKey.ts';
import type { ScheduleEvent } from '../schedule.ts';

export interface ScheduleDay {
  /** An `isoDayKey`. */
  key: string;
  events: ScheduleEvent[];
}

/** The appointments by the day on which they begin here, the earliest first. */
export function schedulesByDay(events: readonly ScheduleEvent[]): ScheduleDay[] {
  const days = new Map<string, ScheduleEvent[]>();
  const startOf = ({ content }: ScheduleEvent) => Date.parse(content.start_at);
  for (const event of [...events].sort((one, other) => startOf(one) - startOf(other))) {
    const key = isoDayKey(event.content.start_at);
    days.set(key, [...(days.get(key) ?? []), event]);
  }
  return [...days].map(([key, ofDay]) => ({ key, events: ofDay }));
}

/** The first day that is not over, else the last one; nothing where the page begins with it anyway. */
export function dayToBeginWith(days: readonly ScheduleDay[], today: string): string | undefined {
  const day = days.find(({ key }) => key >= today) ?? days.at(-1);
  return day === days[0] ? undefined : day?.key;
}
