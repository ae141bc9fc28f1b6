import type { Moment } from '#models/moments/moment.ts';
import { dayKey } from '#ui/calendar/dayKey.ts';

export interface MomentDay {
  /** The key of the day in the month calendar. */
  key: string;
  date: Date;
  moments: Moment[];
}

export const momentDate = ({ occurred_at, created_at }: Moment): Date =>
  new Date(occurred_at ?? created_at ?? NaN);

/** Groups moments by their day in local time. The order of the moments stays the same. */
export function groupMomentsByDay(moments: Moment[]): MomentDay[] {
  const days = new Map<string, MomentDay>();
  for (const moment of moments) {
    const date = momentDate(moment);
    const key = dayKey(date);
    const day = days.get(key) ?? { key, date, moments: [] };
    day.moments.push(moment);
    days.set(key, day);
  }
  return [...days.values()];
}
