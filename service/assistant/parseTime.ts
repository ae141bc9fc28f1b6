import { Temporal } from 'temporal-polyfill';
import { findDay, isAfter, type Time } from './findDay.ts';
import { type Clock, findHour, isVague } from './findHour.ts';

export const timeIn = (timeZone: string, time: number): Time =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO(timeZone);

/** Formats a time like "2026-03-05T10:00:00+01:00". */
export const writtenTime = (time: Time) =>
  time.toString({ timeZoneName: 'never', smallestUnit: 'second' });

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** The first and the last hour of a span. Hours above 23 are in the following night. */
type Span = [first: number, last: number];

interface PartOfDay {
  name: RegExp;
  /** The hours that a number may mean: "tonight at 1" is after midnight. */
  numbered: Span;
  /** The hours that are meant without a number. */
  usual: Span;
}

const partsOfDay: PartOfDay[] = [
  { name: /morning|\d ?a\.?m\b/, numbered: [0, 11], usual: [10, 11] },
  { name: /night/, numbered: [17, 28], usual: [19, 23] },
  { name: /evening/, numbered: [12, 23], usual: [19, 23] },
  { name: /noon|\d ?p\.?m\b/, numbered: [12, 23], usual: [15, 17] },
  { name: /today/, numbered: [7, 24], usual: [10, 23] },
  // Matches every text, so keep it last.
  { name: /(?:)/, numbered: [7, 18], usual: [10, 23] },
];

const hoursIn = ([first, last]: Span): number[] =>
  Array.from({ length: last - first + 1 }, (_, later) => first + later);

/** Returns the hours that may be meant. "06", "15", "noon" and "midnight" have only one meaning. */
const hoursMeant = ({ word, hour }: Clock, span: Span): number[] =>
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

const withNextDay = (day: Time): Time[] => [day, day.add({ days: 1 })];

type Day = ReturnType<typeof findDay>;
type Hour = ReturnType<typeof findHour>;

function partOfDayIn(day: Day, hour: Hour): PartOfDay {
  const words = [day, hour].map((found) => found?.match[0].toLowerCase() ?? '').join(' ');
  const { from, to } = hour ?? {};
  // In "from 11 to 1 pm", only the end is in the afternoon.
  const isOnlyOfEnd = from && to && from.hour % 12 > to.hour % 12;
  const wordsOfStart = isOnlyOfEnd ? words.replace(/ to .*/, '') : words;
  return partsOfDay.find(({ name }) => name.test(wordsOfStart))!;
}

/** Returns undefined if the text names no certain day, or only a time that has passed. */
function findStart(text: string, now: Time, day: Day, hour: Hour): Time | undefined {
  if (day?.isExact) return day.days[0];
  const days = day?.days ?? (hour && !isVague(text) ? withNextDay(now) : []);
  const { numbered, usual } = partOfDayIn(day, hour);
  const from = hour?.from;
  return nextTime(now, days, from ? hoursMeant(from, numbered) : hoursIn(usual), from?.minute);
}

/** Removes a day or hour from a text. After "for" or "every" it stays, as in "Book a table for 5 May". */
function without(text: string, { 0: words, index }: RegExpExecArray): string {
  const before = text.slice(0, index);
  return /\b(?:for|every) (?:the )?$/i.test(before)
    ? text
    : before.trimEnd() + text.slice(index + words.length);
}

const titleOf = (text: string): string =>
  capitalized(text.replace(/^[ ,:]*(?:(?:to|that) )?/i, '').replace(/ ?[,.!?]? ?$/, ''));

/**
 * Finds the first day and the first hour in a text like "call Agnes tomorrow at 10:30". The other words become the
 * title. If the text only says "next week", it has no time, because a wrong one would be worse.
 */
export function parseTime(spoken: string, timeZone: string, saidAt = Date.now()) {
  const text = spoken.replaceAll(/\s+/g, ' ');
  const now = timeIn(timeZone, saidAt).round({ smallestUnit: 'minute', roundingMode: 'floor' });
  const day = findDay(text, now);
  const hour = findHour(text, day?.match);
  const start = findStart(text, now, day, hour);
  if (!start) return { title: titleOf(text), hasHour: false };

  const to = hour?.to;
  const end = to
    ? nextTime(start, withNextDay(start), hoursMeant(to, [0, 23]), to.minute)!
    : start.add({ hours: 1 });
  const title = [day?.match, hour?.match]
    .filter((match) => match !== undefined)
    // Remove the later phrase first, so that the index of the other one stays correct.
    .toSorted((one, other) => other.index - one.index)
    .reduce(without, text);
  const hasHour = day?.isExact || hour?.from !== undefined;
  const startAt = writtenTime(start);
  return {
    title: titleOf(title),
    hasHour,
    startAt,
    endAt: writtenTime(end),
    /** A to-do without an hour is due at the end of its day. */
    dueAt: hasHour ? startAt : writtenTime((day ? day.days[0]! : start).withPlainTime('23:59')),
  };
}
