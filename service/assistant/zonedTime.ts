import { twoDigits } from '#texts/twoDigits.ts';
import { wallClockParts } from '#texts/wallClockParts.ts';

const minuteMs = 60_000;

/** What the clock on a wall in the zone shows, as milliseconds of universal time. */
function wallClock(time: number, timeZone: string): number {
  const { year, month, day, hour, minute } = wallClockParts(time, timeZone)!;
  return Date.UTC(year, month - 1, day, hour, minute);
}

/** A time of a day some days from now, as people in the zone write it: "2026-03-05T10:00:00+01:00". */
export function zonedTime(timeZone: string, days: number, hour: number, minute: number): string {
  const today = new Date(wallClock(Date.now(), timeZone));
  today.setUTCHours(hour, minute, 0, 0);
  const wall = today.getTime() + days * 24 * 60 * minuteMs;
  const aheadAt = (time: number) => wallClock(time, timeZone) - time;
  // The clocks may change between that hour in the zone and the same hour of universal time.
  const offset = aheadAt(wall - aheadAt(wall)) / minuteMs;
  const sign = offset < 0 ? '-' : '+';
  const minutes = Math.abs(offset);
  const written = `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`;
  return `${new Date(wall).toISOString().slice(0, 19)}${sign}${written}`;
}
