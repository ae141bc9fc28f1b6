const minuteMs = 60_000;

/** What the clock on a wall in the zone shows, as milliseconds of universal time. */
function wallClock(time: number, timeZone: string): number {
  const parts = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
  }).formatToParts(time);
  const of = (type: string) => Number(parts.find((part) => part.type === type)!.value);
  return Date.UTC(of('year'), of('month') - 1, of('day'), of('hour'), of('minute'));
}

/** A time of a day some days from now, as people in the zone write it: "2026-03-05T10:00:00+01:00". */
export function zonedTime(timeZone: string, days: number, hour: number, minute: number): string {
  const today = new Date(wallClock(Date.now(), timeZone));
  today.setUTCHours(hour, minute, 0, 0);
  const wall = today.getTime() + days * 24 * 60 * minuteMs;
  const offset = (wallClock(wall, timeZone) - wall) / minuteMs;
  const sign = offset < 0 ? '-' : '+';
  const digits = (value: number) => String(Math.floor(value)).padStart(2, '0');
  const written = `${digits(Math.abs(offset) / 60)}:${digits(Math.abs(offset) % 60)}`;
  return `${new Date(wall).toISOString().slice(0, 19)}${sign}${written}`;
}
