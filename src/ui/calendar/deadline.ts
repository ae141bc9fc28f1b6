import { isoDayKey } from '#i18n/isoDayKey.ts';

const endOfDay = '23:59';

/** A time like "18:00" on a day of this device, in the format of the service. */
export function timeOfDay(day: Date, time: string): string {
  const [hours, minutes] = time.split(':').map(Number);
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes).toISOString();
}

/** The day that is meant by a time alone: the first on which it is still to come. */
export function dayOfTime(time: string, now = new Date()): Date {
  const isOver = Date.parse(timeOfDay(now, time)) <= now.getTime();
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + (isOver ? 1 : 0));
}

/** The deadline on a day. Whoever chooses today in the evening has until its end. */
export function dueOn(day: Date, time: string, now = Date.now()): string {
  const due = timeOfDay(day, time);
  const isOver = Date.parse(due) <= now && isoDayKey(day) === isoDayKey(now);
  return isOver ? timeOfDay(day, endOfDay) : due;
}
