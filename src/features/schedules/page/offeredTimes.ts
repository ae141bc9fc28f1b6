import { daysAfter, daysBetween } from '#i18n/isoDays.ts';
import { twoDigits } from '#i18n/twoDigits.ts';

const msOf = (localTime: string) => Date.parse(`${localTime}Z`);

/** What ends goes to another day with its start: as many days behind it as before. One of the two was wrong if it ended first. */
export function endMovedWith(end: string, start: string, movedTo: string): string {
  if (msOf(end) < msOf(start)) return end;
  const [day, time] = end.split('T');
  const [[before], [after]] = [start.split('T'), movedTo.split('T')];
  return day && before && after ? `${daysAfter(day, daysBetween(before, after))}T${time}` : end;
}

/** In milliseconds. Nothing while one of the times is not known, or before the other. */
export function lengthBetween(start: string, end: string): number | undefined {
  const length = msOf(end) - msOf(start);
  return length >= 0 ? length : undefined;
}

/** The end of what begins then, and lasts so long. */
export const endAfter = (start: string, length = Number.NaN): string | undefined =>
  Number.isNaN(msOf(start) + length)
    ? undefined
    : new Date(msOf(start) + length).toISOString().slice(0, 'yyyy-mm-ddThh:mm'.length);

/** The time that a chosen day begins with: the usual one, or the next full hour where that is over. */
export function timeOnDay(day: string, usual: string, from: string): string {
  const [dayBefore, timeBefore = ''] = from.split('T');
  if (day !== dayBefore || usual > timeBefore) return usual;
  const hour = Number(timeBefore.slice(0, 2)) + 1;
  return hour < 24 ? `${twoDigits(hour)}:00` : '23:59';
}
