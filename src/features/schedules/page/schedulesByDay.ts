import { isoDayKey } from '#i18n/isoDayKey.ts';
import type { ScheduleEvent } from '../schedule.ts';

export interface ScheduleDay {
  /** A day such as "2026-03-05". */
  key: string;
  events: ScheduleEvent[];
}

/**
 * Groups the appointments by the day on which they begin, earliest first. The days are those of the device's time zone.
 */
export function schedulesByDay(events: readonly ScheduleEvent[]): ScheduleDay[] {
  const days = new Map<string, ScheduleEvent[]>();
  const startOf = ({ content }: ScheduleEvent) => Date.parse(content.start_at);
  for (const event of [...events].sort((one, other) => startOf(one) - startOf(other))) {
    const key = isoDayKey(event.content.start_at);
    days.set(key, [...(days.get(key) ?? []), event]);
  }
  return [...days].map(([key, ofDay]) => ({ key, events: ofDay }));
}

/**
 * Returns the day to which the page scrolls: the first day that isn't over, or else the last day. Returns undefined if
 * no scrolling is needed.
 */
export function dayToBeginWith(days: readonly ScheduleDay[], today: string): string | undefined {
  const day = days.find(({ key }) => key >= today) ?? days.at(-1);
  return day === days[0] ? undefined : day?.key;
}
