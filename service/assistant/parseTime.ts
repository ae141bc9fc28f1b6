import { twoDigits } from '#i18n/twoDigits.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';

const minuteMs = 60_000;

/** What the clock on a wall in the zone shows, as milliseconds of universal time. */
function wallClock(time: number, timeZone: string): number {
  const { year, month, day, hour, minute } = wallClockParts(time, timeZone)!;
  return Date.UTC(year, month - 1, day, hour, minute);
}

/** A time of a day some days later, as people in the zone write it: "2026-03-05T10:00:00+01:00". */
function zonedTime(
  now: number,
  timeZone: string,
  days: number,
  hour: number,
  minute: number,
): string {
  const today = new Date(wallClock(now, timeZone));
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

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

export const weekdays = [
  'sunday',
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
];

const times =
  /\b(?:at (\d{1,2})(?::(\d\d))? ?([ap]m\b|o['’]clock)?(?: in the (?:morning|afternoon|evening))?|(?:today|tonight|tomorrow|(?:(?:on|by|this|next) )?((?:sun|mon|tues|wednes|thurs|fri|satur)day))(?: (?:morning|afternoon|evening))?|this (?:morning|afternoon|evening)|in (\d{1,2}) days)(?![\p{L}\d])/giu;

/** How many days from now the words mean, if they name a day. A weekday is the next one. */
function daysUntil(found: RegExpExecArray[], now: number, timeZone: string): number | undefined {
  const said = (words: RegExp) => found.some(([text]) => words.test(text));
  if (said(/^(?:today|tonight|this (?:morning|afternoon|evening)$)/i)) return 0;
  if (said(/^tomorrow/i)) return 1;
  const [, , , , weekday, count] = found.find((each) => each[4] ?? each[5]) ?? [];
  if (count) return Number(count);
  if (!weekday) return undefined;
  const today = new Date(`${zonedTime(now, timeZone, 0, 12, 0).slice(0, 10)}T00:00Z`).getUTCDay();
  return (weekdays.indexOf(weekday.toLowerCase()) - today + 7) % 7 || 7;
}

/** The hour of the day as it was said, or nothing where it could be either half of the day. */
function saidHour(hour: number, words: string): number | undefined {
  if (/\d ?pm\b|afternoon|evening/i.test(words)) return hour > 12 ? hour : (hour % 12) + 12;
  if (/\d ?am\b|morning/i.test(words)) return hour % 12;
  return hour === 0 || hour > 12 ? hour % 24 : undefined;
}

/**
 * Takes the time out of "call Agnes tomorrow at 10:30". Without one it is ten o'clock tomorrow, and an hour without a day
 * is the next such hour. What was said earlier counts from then.
 */
export function parseTime(text: string, timeZone: string, now = Date.now()) {
  const found = [...text.matchAll(times)];
  const time = found.find((each) => each[1]);
  const minute = Number(time?.[2] ?? 0) % 60;
  const digits = Number(time?.[1] ?? 10);
  const words = found.map(([each]) => each).join(' ');
  const said = time ? saidHour(digits, words) : digits;
  const day = daysUntil(found, now, timeZone);
  const isAhead = (hour: number, days = 0) =>
    Date.parse(zonedTime(now, timeZone, days, hour, minute)) > now;

  /** Nobody is called at five at night, nor reminded of what is over. */
  function meantHour(): number {
    if (said !== undefined) return said;
    // One o'clock tonight is after midnight.
    if (/tonight/i.test(words)) return digits + (digits < 5 ? 24 : 12);
    const isLater = digits <= 6 || (time && day === 0 && !isAhead(digits));
    return isLater ? digits + 12 : digits;
  }
  const hour = meantHour();
  const days = day ?? (time && isAhead(hour) ? 0 : 1);
  // The midnight of today is yet to come.
  const first = days === 0 && hour === 0 ? 24 : hour;
  const at = (later: number) => zonedTime(now, timeZone, days, first + later, minute);
  const title = text
    .replaceAll(times, ' ')
    .replaceAll(/\s+/g, ' ')
    .trim()
    .replace(/^(?:to|that) /i, '')
    .replace(/[.!?]$/, '');
  const endOfDay = zonedTime(now, timeZone, 0, 23, 59);
  return {
    title: capitalized(title.trim()),
    hasHour: time !== undefined,
    /** As it was said, for what comes again and again. */
    hour: said ?? digits,
    minute,
    startAt: at(0),
    endAt: at(1),
    /** When it has to be done, if that was said. */
    dueAt: found.length === 0 ? undefined : days === 0 && !time ? endOfDay : at(0),
  };
}
