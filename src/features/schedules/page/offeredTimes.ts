import { daysAfter, daysBetween } from '#i18n/isoDays.ts';
import { twoDigits } from '#i18n/twoDigits.ts';

/** The day that is meant by a time alone: the first on which it comes after `from`, which is like "2026-03-05T23:55". */
export function dayOfTime(time: string, from: string): string {
  const [day = '', timeBefore = ''] = from.split('T');
  return time > timeBefore ? day : daysAfter(day, 1);
}

/** What ends goes to another day with its start: as many days behind it as before. */
export function endMovedWith(end: string, start: string, movedTo: string): string {
  const [day, time] = end.split('T');
  const [[before], [after]] = [start.split('T'), movedTo.split('T')];
  return day && before && after ? `${daysAfter(day, daysBetween(before, after))}T${time}` : end;
}

/** The time that a chosen day begins with: the usual one, or the next full hour where that is over. */
export function timeOnDay(day: string, usual: string, from: string): string {
  const [dayBefore, timeBefore = ''] = from.split('T');
  if (day !== dayBefore || usual > timeBefore) return usual;
  const hour = Number(timeBefore.slice(0, 2)) + 1;
  return hour < 24 ? `${twoDigits(hour)}:00` : '23:59';
}
