import { twoDigits } from '#i18n/twoDigits.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';
import { dayMs } from '../core/days.ts';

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
  const wall = today.getTime() + days * dayMs;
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

const months = [
  'january',
  'february',
  'march',
  'april',
  'may',
  'june',
  'july',
  'august',
  'september',
  'october',
  'november',
  'december',
];

const partOfDay = '(?:morning|afternoon|evening)';
const month = `(?:${months.flatMap((name) => [name, name.slice(0, 3)]).join('|')})`;
const hourSaid = String.raw`(?:in the ${partOfDay} )?at (\d{1,2})(?:[:.](\d\d))? ?(?:[ap]\.?m\b\.?|o['’]clock)?(?: in the ${partOfDay}| at night)?`;
const dateSaid = String.raw`(?:(?:the )?\d{1,2}(?:st|nd|rd|th)?(?: of)? ${month}|${month} \d{1,2}(?:st|nd|rd|th)?)(?:,? \d{4})?`;
const weekday = `(?:${weekdays.join('|')})`;
const daySaid = `(?:(?:on|by) )?(?:${weekday},? )?${dateSaid}|(?:today|tonight|tomorrow|(?:(?:on|by|this|next) )?${weekday})(?: ${partOfDay}| night)?|this ${partOfDay}`;

const times = new RegExp(
  String.raw`\b(?:${hourSaid}|${daySaid}|in \d{1,2} (?:day|week)s)(?!['’]?[\p{L}\d])`,
  'giu',
);

/** How many days from now the words mean, if they name a day. A date or a weekday is the next one. */
function daysUntil(words: string, now: number, timeZone: string): number | undefined {
  if (/\b(?:today|tonight|this (?:morning|afternoon|evening))\b/.test(words)) return 0;
  if (words.includes('tomorrow')) return 1;
  const [, count, unit] = /\bin (\d+) (day|week)s/.exec(words) ?? [];
  if (count) return Number(count) * (unit === 'week' ? 7 : 1);
  const today = new Date(`${zonedTime(now, timeZone, 0, 12, 0).slice(0, 10)}T00:00Z`);
  const [date] = new RegExp(dateSaid).exec(words) ?? [];
  if (date) {
    const name = new RegExp(month).exec(date)![0];
    const next = new Date(today);
    next.setUTCMonth(
      months.findIndex((each) => each.startsWith(name)),
      Number(/\d+/.exec(date)),
    );
    if (next < today) next.setUTCFullYear(today.getUTCFullYear() + 1);
    return (next.getTime() - today.getTime()) / dayMs;
  }
  const place = weekdays.findIndex((each) => words.includes(each));
  return place < 0 ? undefined : (place - today.getUTCDay() + 7) % 7 || 7;
}

/** The hour of the day as it was said, or nothing where it could be either half of the day. */
function saidHour(hour: number, words: string): number | undefined {
  if (/\d ?p\.?m\b|afternoon|evening/i.test(words)) return hour > 12 ? hour : (hour % 12) + 12;
  if (/\d ?a\.?m\b|morning/i.test(words)) return hour % 12;
  // One o'clock at night is after midnight.
  if (/night/i.test(words) && hour <= 12) return hour + (hour < 5 ? 24 : 12);
  return hour === 0 || hour > 12 ? hour % 24 : undefined;
}

/** When something is planned where only the part of the day was said, or nothing. */
function usualHour(words: string): number {
  if (words.includes('afternoon')) return 15;
  return /evening|night/.test(words) ? 19 : 10;
}

/**
 * Takes the time out of "call Agnes tomorrow at 10:30". Without one it is ten o'clock tomorrow, and an hour without a day
 * is the next such hour. What was said earlier counts from then.
 */
export function parseTime(text: string, timeZone: string, now = Date.now()) {
  const found = [...text.matchAll(times)];
  const time = found.find((each) => each[1]);
  const minute = Number(time?.[2] ?? 0) % 60;
  const words = found.map(([each]) => each.toLowerCase()).join(', ');
  const digits = Number(time?.[1] ?? usualHour(words));
  const said = time ? saidHour(digits, words) : digits;
  const day = daysUntil(words, now, timeZone);
  const isAhead = (hour: number) => Date.parse(zonedTime(now, timeZone, 0, hour, minute)) > now;

  /** Nobody is called at five at night, nor reminded of what is over. */
  function meantHour(): number {
    if (!time && day === 0 && !isAhead(digits)) return wallClockParts(now, timeZone)!.hour + 1;
    if (said !== undefined) return said;
    const isLater = digits <= 6 || (day === 0 && !isAhead(digits));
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
    .replace(/^[ ,:]+/, '')
    .replace(/^(?:to|that) /i, '')
    .replace(/[.!?]$/, '');
  return {
    title: capitalized(title.trim()),
    hasHour: time !== undefined,
    /** As it was said, for what comes again and again. */
    hour: (said ?? digits) % 24,
    minute,
    startAt: at(0),
    endAt: at(1),
    /** When it has to be done, if that was said. A day without an hour lasts until its end. */
    dueAt: found.length === 0 ? undefined : time ? at(0) : zonedTime(now, timeZone, days, 23, 59),
  };
}
