import { twoDigits } from './twoDigits.ts';
import { wallClockParts } from './wallClockParts.ts';

/** Returns the offset of the user's time zone at a given time, for example "+08:00". */
export function userOffsetAt(instant: Date): string {
  const { year, month, day, hour, minute } = wallClockParts(instant)!;
  const instantMinutes = Math.floor(instant.getTime() / 60_000);
  const minutes = Date.UTC(year, month - 1, day, hour, minute) / 60_000 - instantMinutes;
  const size = Math.abs(minutes);
  return `${minutes < 0 ? '-' : '+'}${twoDigits(Math.floor(size / 60))}:${twoDigits(size % 60)}`;
}

/** For example "UTC+08:00". */
export const zoneOf = (offset: string): string => `UTC${offset === '+00:00' ? '' : offset}`;
