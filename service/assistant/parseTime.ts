import { Temporal } from 'temporal-polyfill';

type Time = Temporal.ZonedDateTime;

export const timeIn = (timeZone: string, time: number): Time =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO(timeZone);

/** Formats a time like "2026-03-05T10:00:00+01:00". */
export const writtenTime = (time: Time) =>
  time.toString({ timeZoneName: 'never', smallestUnit: 'second' });

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

export const weekdays = 'monday tuesday wednesday thursday friday saturday sunday'.split(' ');
const months = Array.from({ length: 12 }, (_, month) =>
  new Date(2000, month).toLocaleString('en', { month: 'long' }).toLowerCase(),
);
const counts = 'one two three four five six seven eight nine ten'.split(' ');

const partOfDay = '(?:morning|afternoon|evening|night)';
const weekday = `(?:${weekdays.join('|')})`;
const month = `(${months.flatMap((name) => [name, name.slice(0, 3)]).join('|')}|sept)`;
const dayOfMonth = String.raw`(?:the )?(\d{1,2})(?:st|nd|rd|th)?`;
const year = String.raw`(?:,? (\d{4}|next year))?`;
const shortWeekday = '(?:mon|tues?|wed|thurs?|fri|sat|sun)';

/** Matches after the name of a day, unless a noun follows, as in "on the 3rd floor" or "on sun protection". */
const noNoun = String.raw`(?=$|[,.;:!?]| (?:at|for|from|in|that|to|with)\b)`;

// A weekday of another month is no certain day, as in "next month on Friday" or "the first Friday in March".
const noMonthBefore = String.raw`(?<!next (?:month|year) (?:on )?(?:the \S+ )?)`;
const noMonthAfter = String.raw`(?!(?: at \S+(?: [ap]m)?| ${partOfDay})?(?: of)? (?:next (?:week|month|year)|in ${month})\b)`;

/**
 * Returns a pattern that finds the words, optionally followed by a part of the day. A day after "of", "from" or "until"
 * doesn't match, as in "the bill of 5 March".
 */
const phrase = (words: string) =>
  new RegExp(
    String.raw`(?<![\p{L}\d]|\b(?:of|from|until) (?:the |${weekday},? )?)(?:(?:on|by) )?(?:${words})(?: (?:in the |at )?${partOfDay})?(?!['’]?[\p{L}\d])`,
    'giu',
  );

/**
 * Returns the next date with this day and month, or undefined if there is none. The next 29 February may be eight years
 * away.
 */
function nextDate(now: Time, day: string, monthSaid: string, yearSaid?: string) {
  const number =
    Number(monthSaid) || months.findIndex((name) => name.startsWith(monthSaid.slice(0, 3))) + 1;
  const wanted = { month: number, day: Math.max(1, Number(day)) };
  const years = yearSaid
    ? [Number(yearSaid) || now.year + 1]
    : Array.from({ length: 9 }, (_, ahead) => now.year + ahead);
  return years
    .map((year) => now.with({ ...wanted, year }))
    .find((date) => date.day === Number(day) && Temporal.ZonedDateTime.compare(date, now) >= 0);
}

/** Returns the next day with this number. Not every month has 31 days, so it may be in the month after next. */
const nextDayOfMonth = (now: Time, day: number) =>
  [0, 1, 2]
    .map((months) => now.with({ day: 1 }).add({ months }).with({ day }))
    .find((date) => date.day === day && Temporal.ZonedDateTime.compare(date, now) >= 0);

/** Patterns for the names of days, each with a function that returns the day. */
const days: [words: RegExp, meaning: (now: Time, ...words: string[]) => Time | undefined][] = [
  [phrase(`today|tonight|this(?= ${partOfDay})`), (now) => now],
  [phrase('tomorrow'), (now) => now.add({ days: 1 })],
  [phrase('(?:the )?day after tomorrow'), (now) => now.add({ days: 2 })],
  [
    phrase(String.raw`in (an?|\d{1,3}|${counts.join('|')}) (minute|hour|day|week)s?`),
    (now, count, unit) =>
      now.add({ [`${unit}s`]: Number(count) || counts.indexOf(count!) + 1 || 1 }),
  ],
  [
    phrase(String.raw`(?:${weekday},? )?${dayOfMonth}(?: of)? ${month}${year}`),
    (now, day, name, year) => nextDate(now, day!, name!, year),
  ],
  [
    phrase(String.raw`(?:${weekday},? )?${month} ${dayOfMonth}${year}`),
    (now, name, day, year) => nextDate(now, day!, name!, year),
  ],
  [
    phrase(String.raw`(\d{4})-(0[1-9]|1[0-2])-(\d\d)`),
    (now, year, number, day) => nextDate(now, day!, number!, year),
  ],
  [
    phrase(String.raw`(?<=(?:on|by) )the ([12]\d|3[01]|[1-9])(?:st|nd|rd|th)${noNoun}`),
    (now, day) => nextDayOfMonth(now, Number(day)),
  ],
  [
    phrase(
      `(next week )?(?:(?:on|this|next) )?${noMonthBefore}(${weekday}|(?<=(?:on|by|this|next) )${shortWeekday}${noNoun})( (?:of )?next week)?${noMonthAfter}`,
    ),
    (now, before, name, after) => {
      const number = weekdays.findIndex((each) => each.startsWith(name!.slice(0, 3))) + 1;
      const ahead = number - now.dayOfWeek;
      return now.add({ days: before || after || ahead <= 0 ? ahead + 7 : ahead });
    },
  ],
];

/** Matches words that mean a time, but no certain day. */
const vague = new RegExp(
  String.raw`\b(?:(?:this|next) (?:week|weekend|month|year)|in ${month})\b(?!['’])`,
  'i',
);

/** Finds the first words in a text that mean a day. */
function findDay(text: string, now: Time) {
  let first: { match: RegExpExecArray; day: Time } | undefined;
  for (const [phrase, meaning] of days)
    for (const match of text.matchAll(phrase)) {
      const day = meaning(now, ...match.slice(1).map((word) => word?.toLowerCase()));
      if (!day) continue;
      if (!first || match.index < first.match.index) first = { match, day };
      break;
    }
  return first;
}

const clockTime = String.raw`(noon|midnight|[01]?\d|2[0-4])(?:[:.]([0-5]\d))?(?: ?[ap]\.?m\b\.?| o['’]clock)?`;

/** Matches "at 3", "from 3 to 4", or only a part of the day, such as "in the evening". */
const hours = phrase(
  `(?:in the ${partOfDay} )?(?:at ${clockTime}|from ${clockTime} to ${clockTime})|in the(?= ${partOfDay})`,
);

/** The usual hour for each part of the day, and the hour at which this part ends. */
const usualHours: [part: RegExp, usual: number, end: number][] = [
  [/evening|night/, 19, 24],
  [/afternoon/, 15, 18],
  [/morning/, 10, 12],
  [/(?:)/, 10, 24],
];

const hourOf = (said: string) => ({ noon: 12, midnight: 24 })[said] ?? Number(said);

/** Returns the hours that the words may mean, the most likely first. Hours above 23 are in the following night. */
function possibleHours(words: string, said?: string): number[] {
  if (!said) {
    const [, usual, end] = usualHours.find(([part]) => part.test(words))!;
    return Array.from({ length: end - usual }, (_, later) => usual + later);
  }
  const hour = hourOf(said);
  if (hour > 12 || /^[0n]/.test(said)) return [hour];
  if (/\d ?a\.?m\b|morning/.test(words)) return [hour % 12];
  if (words.includes('night') && hour % 12 < 5) return [(hour % 12) + 24];
  const isLater = hour < 7 || /\d ?p\.?m\b|noon|evening|night/.test(words);
  return isLater ? [(hour % 12) + 12] : words.includes('today') ? [hour, hour + 12] : [hour];
}

/** Removes a phrase from a text. A phrase after "for" or "every" stays, as in "Book a table for 5 May". */
function without(text: string, phrase: RegExpExecArray | undefined) {
  const before = text.slice(0, phrase?.index);
  return !phrase || /\b(?:for|every) (?:the )?$/i.test(before)
    ? text
    : before.trimEnd() + text.slice(phrase.index + phrase[0].length);
}

/** Returns the given hours of a day. Hours above 23 are in the following night. */
const timesOn = (day: Time, possible: number[], minute = '0'): Time[] =>
  possible.map((hour) =>
    day
      .add({ days: Math.floor(hour / 24) })
      .withPlainTime({ hour: hour % 24, minute: Number(minute) }),
  );

const isAfter = (one: Time, other: Time) => Temporal.ZonedDateTime.compare(one, other) > 0;

/** Returns the first time after the start at which a clock shows this hour. */
function endAfter(start: Time, said: string, minute?: string) {
  const hour = hourOf(said);
  const possible = hour > 12 ? [hour, hour + 24] : [0, 12, 24].map((half) => (hour % 12) + half);
  return timesOn(start, possible, minute).find((time) => isAfter(time, start))!;
}

/**
 * Finds the first day and the first hour in a text like "call Agnes tomorrow at 10:30". The other words become the
 * title. If the text only says "next week", it has no time, because a wrong one would be worse.
 */
export function parseTime(text: string, timeZone: string, saidAt = Date.now()) {
  const now = timeIn(timeZone, saidAt).round({ smallestUnit: 'minute', roundingMode: 'floor' });
  const found = findDay(text, now);
  const isVague = !found && vague.test(text);
  const rest = without(text, found?.match);
  // Without a day, "from 3 to 4" may be a count, as in "from 3 to 4 people".
  const clock = isVague
    ? undefined
    : [...rest.matchAll(hours)].find(([words]) => found || !/^from \d+ to \d+$/i.test(words));
  const title = without(rest, clock)
    .replaceAll(/\s+/g, ' ')
    .replace(/^[ ,:]*(?:(?:to|that) )?/i, '')
    .replace(/ ?[.!?]? ?$/, '');
  const { match, day = now } = found ?? {};
  const words = [match, clock].map((phrase) => phrase?.[0].toLowerCase()).join(' ');
  const isExact = /(?:minute|hour)s? /.test(words);
  const [, at, atMinute, from, fromMinute, until, untilMinute] = (clock ?? []).map((part) =>
    part?.toLowerCase(),
  );
  const hour = at ?? from;
  const hasHour = isExact || hour !== undefined;
  if (!words.trim()) return { title: capitalized(title), hasHour };

  // In "from 11 to 1 pm", only the end is in the afternoon.
  const isEarlier = until && hourOf(hour!) % 12 > hourOf(until) % 12;
  const startWords = isEarlier ? words.replace(/ to .*/, '') : words;
  const starts = timesOn(day, possibleHours(startWords, hour), atMinute ?? fromMinute);
  const start = isExact
    ? day
    : (starts.find((time) => isAfter(time, now)) ?? starts[0]!.add({ days: 1 }));
  const end = until ? endAfter(start, until, untilMinute) : start.add({ hours: 1 });
  const startAt = writtenTime(start);
  return {
    title: capitalized(title),
    hasHour,
    startAt,
    endAt: writtenTime(end),
    /** A to-do without an hour is due at the end of its day. */
    dueAt: hasHour ? startAt : writtenTime((match ? day : start).withPlainTime('23:59')),
  };
}
