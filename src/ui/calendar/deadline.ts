import { isoDayKey } from '#i18n/isoDayKey.ts';

const endOfDay = '23:59';

/** Returns a day and a time like "18:00", in the time zone of the device, as an ISO string. */
export function timeOfDay(day: Date, time: string): string {
  const [hours, minutes] = time.split(':').map(Number);
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes).toISOString();
}

/** Returns the day for a time that was chosen without a day: today, or tomorrow if that time has passed today. */
export function dayOfTime(time: string, now = new Date()): Date {
  const isOver = Date.parse(timeOfDay(now, time)) <= now.getTime();
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + (isOver ? 1 : 0));
}

/**
 * Returns the deadline for a day and time. If the user chooses today and the time has passed, the deadline is the end
 * of the day.
 */
export function dueOn(day: Date, time: string, now = Date.now()): string {
  const due = timeOfDay(day, time);
  const isOver = Date.parse(due) <= now && isoDayKey(day) === isoDayKey(now);
  return isOver ? timeOfDay(day, endOfDay) : due;
}
