import { Temporal } from 'temporal-polyfill';
import {
  findDay,
  isAfter,
  isDescription,
  month,
  numericDate,
  partOfDay,
  phrase,
  type Time,
} from './findDay.ts';

export const timeIn = (timeZone: string, time: number): Time =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO(timeZone);

/** Formats a time like "2026-03-05T10:00:00+01:00". */
export const writtenTime = (time: Time) =>
  time.toString({ timeZoneName: 'never', smallestUnit: 'second' });

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Replaces each character of the day in a text, so that the search for an hour doesn't find parts of the day. */
const dayMark = '\0';

const digits = String.raw`(?:[01]?\d|2[0-4])`;
const half = String.raw` ?[ap]\.?m\b\.?`;
const clock = String.raw`(?:noon|midnight|${digits}(?:[:.][0-5]\d)?)(?:${half}| o['’]clock)?`;

/** Matches "at 3", "from 3 to 4", "3 pm", "15:30" beside a day, and "in the evening". */
const hours = phrase(
  [
    `(?:in the ${partOfDay} )?(?:at (?<at>${clock})|from (?<from>${clock}) to (?<to>${clock}))`,
    String.raw`(?<alone>${digits}(?:[:.][0-5]\d)?${half}|(?<=${dayMark},? )${digits}:\d\d|${digits}:\d\d(?= ${dayMark}))`,
    `in the ${partOfDay}`,
  ].join('|'),
);

/** Matches words that mean a time, but no certain day. */
const vague = new RegExp(
  String.raw`(?<topic>\b(?:for|about) )?\b(?:(?:this|next) (?:week|weekend|month|year)|(?:at|on|over) the weekend|in ${month}|(?:first|day|end) of (?:the )?(?:week|month|year|${month})|in (?:a few|a couple of|half a|\S+) (?:day|week|month|year)s?|after next|from now|(?<!at )${numericDate})\b(?!['’])`,
  'giu',
);

/**
 * Whether a text names a time that is too vague for a date, such as "next week". After an hour and "for" or "about",
 * such words only describe something, as in "at 5 to send the plan for next week".
 */
const isVague = (text: string) =>
  [...text.matchAll(vague)].some(
    ({ groups, index }) => !groups!.topic || text.slice(0, index).search(hours) < 0,
  );

/** Matches the words after a number that isn't an hour, as in "at 20 degrees" or "at 2 euros". */
const amount = /^ ?(?:[€$£%°]|(?:euros?|dollars?|pounds?|cents?|percent|degrees)\b)/i;

/** Whether a match of `hours` is a time, and not an address, a count or a price. */
function isHour(text: string, { 0: words, index }: RegExpExecArray, hasDay: boolean) {
  if (isDescription(text, index)) return false;
  const after = text.slice(index + words.length);
  if (amount.test(after)) return false;
  const isInside = /\p{L}/u.test(text.slice(0, index)) && /\p{L}/u.test(after);
  // An address, as in "Deliver the cake at 12 Main Street".
  if (isInside && /^at \d+$/i.test(words) && /^ (?!I\b)\p{Lu}/u.test(after)) return false;
  // As in "Find a table from 3 to 4 people" and "Order 30 trays at 4.50 from Luis".
  const isCount = /^from \d+ to \d+$/i.test(words);
  const isPrice = isInside && /^at \d+\.(?!00|15|30|45)\d+$/i.test(words);
  return hasDay || !(isCount || isPrice);
}

type Span = [first: number, last: number];

/**
 * For each part of the day, the hours that a number may mean, and the hours that are meant without a number. Hours
 * above 23 are in the following night.
 */
const partsOfDay: [words: RegExp, said: Span, usual: Span][] = [
  [/morning|\d ?a\.?m\b/, [0, 11], [10, 11]],
  [/night/, [17, 28], [19, 23]],
  [/evening/, [12, 23], [19, 23]],
  [/noon|\d ?p\.?m\b/, [12, 23], [15, 17]],
  [/today/, [7, 24], [10, 23]],
  [/(?:)/, [7, 18], [10, 23]],
];

const hoursIn = ([first, last]: Span) =>
  Array.from({ length: last - first + 1 }, (_, later) => first + later);

/** Splits a time like "9.30 pm" into its hour and minute. */
function readClock(said: string) {
  const [word = '', minute = '0'] = said.toLowerCase().match(/\d+|noon|midnight/g)!;
  return { word, hour: { noon: 12, midnight: 24 }[word] ?? Number(word), minute: Number(minute) };
}

/** Returns the hours that may be meant. "06", "15", "noon" and "midnight" have only one meaning. */
const hoursMeant = ({ word, hour }: ReturnType<typeof readClock>, span: Span) =>
  hour > 12 || /^[0n]/.test(word)
    ? [hour]
    : hoursIn(span).filter((each) => each % 12 === hour % 12);

/** Returns the first time after `start` that has one of the hours on one of the days. */
const nextTime = (start: Time, days: Time[], hours: number[], minute = 0): Time | undefined =>
  days
    .flatMap((day) =>
      hours.map((hour) =>
        day.add({ days: Math.floor(hour / 24) }).withPlainTime({ hour: hour % 24, minute }),
      ),
    )
    .find((time) => isAfter(time, start));

const withNextDay = (day: Time) => [day, day.add({ days: 1 })];

const withMark = (text: string, { 0: name, index }: RegExpExecArray) =>
  text.slice(0, index) + dayMark.repeat(name.length) + text.slice(index + name.length);

/** Removes a day or hour from a text. After "for" or "every" it stays, as in "Book a table for 5 May". */
function without(text: string, { 0: words, index }: RegExpExecArray) {
  const before = text.slice(0, index);
  return /\b(?:for|every) (?:the )?$/i.test(before)
    ? text
    : before.trimEnd() + text.slice(index + words.length);
}

const titleOf = (text: string) =>
  capitalized(text.replace(/^[ ,:]*(?:(?:to|that) )?/i, '').replace(/ ?[,.!?]? ?$/, ''));

/**
 * Finds the first day and the first hour in a text like "call Agnes tomorrow at 10:30". The other words become the
 * title. If the text only says "next week", it has no time, because a wrong one would be worse.
 */
export function parseTime(text: string, timeZone: string, saidAt = Date.now()) {
  const said = text.replaceAll(/\s+/g, ' ');
  const now = timeIn(timeZone, saidAt).round({ smallestUnit: 'minute', roundingMode: 'floor' });
  const day = findDay(said, now);
  const rest = day ? withMark(said, day.match) : said;
  const hour = [...rest.matchAll(hours)].find((match) => isHour(rest, match, day !== undefined));
  const days = day?.days ?? (hour && !isVague(said) ? withNextDay(now) : []);

  const used = [day?.match, hour].filter((match) => match !== undefined);
  const words = used.map(([phrase]) => phrase.toLowerCase()).join(' ');
  const { at, alone, from = at ?? alone, to } = hour?.groups ?? {};
  const first = from ? readClock(from) : undefined;
  const last = to ? readClock(to) : undefined;
  // In "from 11 to 1 pm", only the end is in the afternoon.
  const isEarlier = first && last && first.hour % 12 > last.hour % 12;
  const startWords = isEarlier ? words.replace(/ to .*/, '') : words;
  const [, span, usual] = partsOfDay.find(([part]) => part.test(startWords))!;
  const isExact = /^in .*(?:min|hour)/i.test(day?.match[0] ?? '');
  const start = isExact
    ? days[0]
    : nextTime(now, days, first ? hoursMeant(first, span) : hoursIn(usual), first?.minute);
  if (!start) return { title: titleOf(said), hasHour: false };

  const end = last
    ? nextTime(start, withNextDay(start), hoursMeant(last, [0, 23]), last.minute)!
    : start.add({ hours: 1 });
  // Remove the later phrase first, so that the index of the other one stays correct.
  const title = used.toSorted((one, other) => other.index - one.index).reduce(without, said);
  const hasHour = isExact || first !== undefined;
  const startAt = writtenTime(start);
  return {
    title: titleOf(title),
    hasHour,
    startAt,
    endAt: writtenTime(end),
    /** A to-do without an hour is due at the end of its day. */
    dueAt: hasHour ? startAt : writtenTime((day ? days[0]! : start).withPlainTime('23:59')),
  };
}
