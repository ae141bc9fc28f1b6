import { twoDigits } from '#i18n/twoDigits.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';
import { dayMs } from '../core/days.ts';

const minuteMs = 60_000;

/** What the clock on a wall in the zone shows, as milliseconds of universal time. */
function wallClock(time: number, timeZone: string): number {
  const { year, month, day, hour, minute } = wallClockParts(time, timeZone)!;
  return Date.UTC(year, month - 1, day, hour, minute);
}

/** An hour of a day some days later. One that is skipped when the clocks change is that much later. */
function hourOfDay(now: number, timeZone: string, days: number, hour: number, minute: number) {
  const today = new Date(wallClock(now, timeZone));
  const wall = today.setUTCHours(hour, minute, 0, 0) + days * dayMs;
  const aheadAt = (time: number) => wallClock(time, timeZone) - time;
  // The clocks may change between that hour in the zone and the same hour of universal time.
  const ahead = aheadAt(wall - aheadAt(wall));
  return wall - Math.min(ahead, aheadAt(wall - ahead));
}

/** As people in the zone write it: "2026-03-05T10:00:00+01:00". */
export function writtenTime(time: number, timeZone: string): string {
  const wall = wallClock(time, timeZone);
  const offset = Math.ceil((wall - time) / minuteMs);
  const minutes = Math.abs(offset);
  const written = `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`;
  return `${new Date(wall).toISOString().slice(0, 19)}${offset < 0 ? '-' : '+'}${written}`;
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

const counts = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten'];
const countOf = (said = '') => Number(said) || counts.indexOf(said.toLowerCase()) + 1 || 1;

const partOfDay = '(?:morning|afternoon|evening)';
const month = `(?:${months.flatMap((name) => [name, name.slice(0, 3)]).join('|')}|sept)`;
const clock = String.raw`(\d{1,2})(?:[:.](\d\d))? ?(?:[ap]\.?m\b\.?|o['’]clock)?(?: in the ${partOfDay}| at night)?`;
const hourSaid = String.raw`(?:in the ${partOfDay} )?at (?:${clock}|noon|midnight)|in (an?|\d{1,3}|${counts.join('|')}) (minute|hour)s?`;
const dateSaid = String.raw`(?:(?:the )?\d{1,2}(?:st|nd|rd|th)?(?: of)? ${month}|${month} \d{1,2}(?:st|nd|rd|th)?)(?:,? \d{4})?`;
const dayOfMonth = String.raw`(?:on|by) the \d{1,2}(?:st|nd|rd|th)(?=\W*$|,| (?:at|to|that)\b)`;
const weekday = `(?:${weekdays.join('|')})`;
const daySaid = String.raw`(?:(?:on|by) )?(?:${weekday},? )?${dateSaid}|${dayOfMonth}|(?:today|tonight|(?:the day after )?tomorrow|(?:(?:on|by|this|next) )?${weekday})(?: ${partOfDay}| night)?|this ${partOfDay}|in (?:a|\d{1,2}|${counts.join('|')}) (?:day|week)s?|next week`;

const wordEnd = String.raw`(?!['’]?[\p{L}\d])`;
const hours = new RegExp(String.raw`\b(?:${hourSaid})${wordEnd}`, 'iu');
const days = new RegExp(String.raw`\b(?:${daySaid})${wordEnd}`, 'giu');
const span = new RegExp(
  String.raw`\b(?:in (${month}(?: \d{4})?)|(?<!for )next (month|year))${wordEnd}`,
  'iu',
);
/** "Tomorrow at 9 to …": the times behind it belong to what is to be done. A day and an hour are enough to look for. */
const opening = new RegExp(
  String.raw`^(?:(?:${hourSaid}|${daySaid}),? ){1,3}(?=(?:to|that) (?!${weekday}))`,
  'iu',
);

/** What comes again and again is planned once, and still says so. */
const repeated = new RegExp(
  `^(?!today ).*\\bevery (?:day|week|month|year|${partOfDay}|night|${weekday})`,
  'i',
);

/** In days. Until then there is a 29 February. */
const farthestDay = 8 * 366;

/** How many days from now the words mean: until the first day that they fit. Nothing for what is over, or no day. */
function daysUntil(words: string, now: number, timeZone: string): number | undefined {
  if (/\b(?:today|tonight|this (?:morning|afternoon|evening))\b/.test(words)) return 0;
  if (words.includes('tomorrow')) return words.includes('after tomorrow') ? 2 : 1;
  const [, count, unit] = /\b(?:in (\w+)|next) (day|week)/.exec(words) ?? [];
  if (unit) return countOf(count) * (unit === 'week' ? 7 : 1);
  const today = Date.parse(writtenTime(now, timeZone).slice(0, 10));
  const [day, year] = (words.match(/\d+/g) ?? []).map(Number);
  const [name] = new RegExp(String.raw`\b${month}\b`).exec(words) ?? [];
  const fits = (ahead: number) => {
    const date = new Date(today + ahead * dayMs);
    if (!day && !name) return ahead > 0 && words.includes(weekdays[date.getUTCDay()]!);
    return (
      (!day || date.getUTCDate() === day) &&
      (!name || months[date.getUTCMonth()]!.startsWith(name.slice(0, 3))) &&
      (!year || date.getUTCFullYear() === year)
    );
  };
  for (let ahead = 0; ahead < farthestDay; ahead += 1) if (fits(ahead)) return ahead;
  return undefined;
}

/** How many days from now the time begins that somebody has named without a day: "in March", "next year". */
function daysUntilSpan(text: string, now: number, timeZone: string): number | undefined {
  const [, name, unit] = span.exec(text.toLowerCase()) ?? [];
  // In March, what is to be done "in March" has until its end.
  if (name) return daysUntil(`0 ${name}`, now, timeZone) || undefined;
  const firstDay = unit === 'month' ? '1' : '1 january';
  return unit ? daysUntil(firstDay, now + dayMs, timeZone)! + 1 : undefined;
}

/** The hour of the day as it was said, or nothing where it could be either half of the day. */
function saidHour(hour: number, words: string): number | undefined {
  if (/\d ?p\.?m\b|noon|evening/i.test(words)) return hour > 12 ? hour : (hour % 12) + 12;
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
 * is the next such hour. What was said earlier counts from then. Of several times the first one counts, the others stay, as
 * does a whole month or year.
 */
export function parseTime(text: string, timeZone: string, saidAt = Date.now()) {
  const [when = text] = opening.exec(text) ?? [];
  const time = hours.exec(when);
  const [timeWords = '', hourSaid = 12, minuteSaid = 0, count, unit] = time ?? [];
  const wait = countOf(count) * (unit === 'hour' ? 60 : 1) * minuteMs;
  const now = unit ? saidAt + wait : saidAt;
  const clockNow = wallClockParts(now, timeZone)!;
  const [dayWords = '', dayAhead] =
    (when.match(days) ?? [])
      .map((each) => [each, daysUntil(each.toLowerCase(), now, timeZone)] as const)
      .find(([, ahead]) => ahead !== undefined) ?? [];
  const words = `${dayWords} ${timeWords}`.toLowerCase();
  const minute = unit ? clockNow.minute : Number(minuteSaid) % 60;
  const digits = time ? Number(hourSaid) : usualHour(words);
  const said = unit ? clockNow.hour : time ? saidHour(digits, words) : digits;
  const day = unit ? 0 : dayAhead;
  const isAhead = (hour: number) => hourOfDay(now, timeZone, 0, hour, minute) > now;

  /** Nobody is called at five at night, nor reminded of what is over. */
  function meantHour(): number {
    if (!time && day === 0 && !isAhead(digits)) return clockNow.hour + 1;
    if (said !== undefined) return said;
    const isLater = digits <= 6 || (day === 0 && !isAhead(digits));
    return isLater ? digits + 12 : digits;
  }
  const hour = meantHour();
  const daysAhead = day ?? daysUntilSpan(when, now, timeZone) ?? (time && isAhead(hour) ? 0 : 1);
  // The midnight of today is yet to come.
  const first = daysAhead === 0 && hour === 0 && !unit ? 24 : hour;
  const start = hourOfDay(now, timeZone, daysAhead, first, minute);
  const startAt = writtenTime(start, timeZone);
  const dayEnd = hourOfDay(now, timeZone, daysAhead, 23, 59);
  const isDated = time !== null || day !== undefined;
  const withoutDay = when.replace(days, (each) => (each === dayWords ? ' ' : each));
  const about = withoutDay.replace(hours, ' ') + text.slice(when.length);
  const title = (repeated.test(when) ? text : about)
    .replaceAll(/\s+/g, ' ')
    .replace(/^[ ,:]+/, '')
    .replace(/^(?:to|that) /i, '')
    .replace(/[.!?]$/, '');
  return {
    title: capitalized(title.trim()),
    hasHour: time !== null,
    /** As it was said, for what comes again and again. */
    hour: (said ?? digits) % 24,
    minute,
    startAt,
    endAt: writtenTime(start + 60 * minuteMs, timeZone),
    /** When it has to be done, if that was said. A day without an hour lasts until its end. */
    dueAt: isDated ? (time ? startAt : writtenTime(dayEnd, timeZone)) : undefined,
  };
}
