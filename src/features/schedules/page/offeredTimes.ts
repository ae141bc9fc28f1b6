import { daysAfter, daysBetween } from '#i18n/isoDays.ts';
import { twoDigits } from '#i18n/twoDigits.ts';

const msOf = (localTime: string) => Date.parse(`${localTime}Z`);

/** Moves the end of an appointment by as many days as its start has moved. An end before the start isn't moved. */
export function endMovedWith(end: string, start: string, movedTo: string): string {
  if (msOf(end) < msOf(start)) return end;
  const [day, time] = end.split('T');
  const [[before], [after]] = [start.split('T'), movedTo.split('T')];
  return day && before && after ? `${daysAfter(day, daysBetween(before, after))}T${time}` : end;
}

/** Returns the length in milliseconds. Returns undefined if a time is missing, or if the end is before the start. */
export function lengthBetween(start: string, end: string): number | undefined {
  const length = msOf(end) - msOf(start);
  return length >= 0 ? length : undefined;
}

/** Returns the end for a start and a length, or undefined if one of them is missing. */
export const endAfter = (start: string, length = Number.NaN): string | undefined =>
  Number.isNaN(msOf(start) + length)
    ? undefined
    : new Date(msOf(start) + length).toISOString().slice(0, 'yyyy-mm-ddThh:mm'.length);

/**
 * Returns the time to fill in after the user has chosen a day: the usual time, or the next full hour if the usual time
 * is over.
 */
export function timeOnDay(day: string, usual: string, from: string): string {
  const [dayBefore, timeBefore = ''] = from.split('T');
  if (day !== dayBefore || usual > timeBefore) return usual;
  const hour = Number(timeBefore.slice(0, 2)) + 1;
  return hour < 24 ? `${twoDigits(hour)}:00` : '23:59';
}
