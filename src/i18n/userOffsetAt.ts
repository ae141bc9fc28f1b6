import { twoDigits } from './twoDigits.ts';
import { wallClockParts } from './wallClockParts.ts';

/** How far the user's clock is from universal time at that instant, as "+08:00". */
export function userOffsetAt(instant: Date): string {
  const { year, month, day, hour, minute } = wallClockParts(instant)!;
  const instantMinutes = Math.floor(instant.getTime() / 60_000);
  const minutes = Date.UTC(year, month - 1, day, hour, minute) / 60_000 - instantMinutes;
  const size = Math.abs(minutes);
  return `${minutes < 0 ? '-' : '+'}${twoDigits(Math.floor(size / 60))}:${twoDigits(size % 60)}`;
}

/** "UTC+08:00" */
export const zoneOf = (offset: string): string => `UTC${offset === '+00:00' ? '' : offset}`;
