import { Temporal } from 'temporal-polyfill';

type Time = Temporal.ZonedDateTime;

const isAfter = (one: Time, other: Time) => Temporal.ZonedDateTime.compare(one, other) > 0;

export const timeIn = (timeZone: string, time: number): Time =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO(timeZone);

/** Formats a time like "2026-03-05T10:00:00+01:00". */
export const writtenTime = (time: Time) =>
  time.toString({ timeZoneName: 'never', smallestUnit: 'second' });

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

export const weekdays = 'monday tuesday wednesday thursday friday saturday sunday'.split(' ');
const months =
  'january february march april may june july august september october november december'.split(
    ' ',
  );
const counts = 'one two three four five six seven eight nine ten'.split(' ');

const month = `(${months.join('|')})`;
const date = '([12][0-9]|3[01]|0?[1-9])';
const ordinal = '(?:st|nd|rd|th)';

/** Returns the next day with this date. Returns undefined if the month has no such day, as in "April 31". */
function nextDate(now: Time, day: string, name?: string): Time | undefined {
  const date = now.with({ day: Number(day), month: name ? months.indexOf(name) + 1 : now.month });
  const next = isAfter(now, date) ? date.add(name ? { years: 1 } : { months: 1 }) : date;
  return next.day === Number(day) ? next : undefined;
}

/** Phrases for days, each with a function that returns the day from the captured words. */
const dayPhrases: [
  words: string,
  dayMeant: (now: Time, ...captured: string[]) => Time | undefined,
][] = [
  ['today|tonight|this(?= (?:morning|afternoon|evening))', (now) => now],
  ['tomorrow', (now) => now.add({ days: 1 })],
  [
    `(?:this |next )?(${weekdays.join('|')})`,
    (now, name) => now.add({ days: ((weekdays.indexOf(name) + 7 - now.dayOfWeek) % 7) + 1 }),
  ],
  [
    String.raw`in (an?|[1-9]\d?|${counts.join('|')}) (minute|hour|day|week)s?`,
    (now, count, unit) =>
      now.add({ [`${unit}s`]: Number(count) || counts.indexOf(count) + 1 || 1 }),
  ],
  [`${month} ${date}${ordinal}?`, (now, name, day) => nextDate(now, day, name)],
  [`(?:the )?${date}${ordinal}?(?: of)? ${month}`, nextDate],
  [`the ${date}${ordinal}`, nextDate],
];

const number = String.raw`(?:[01]?\d|2[0-3])(?:[:.][0-5]\d)?`;
const suffix = String.raw`(?: ?[ap]\.?m\b\.?| o['’]clock)`;
const clock = `${number}${suffix}?`;

/** Adds the words that may surround a day or an hour. */
const phrase = (words: string) =>
  `(?:(?:on|by|for) )?(?:${words})(?: (?:in the |at )?(?:morning|afternoon|evening|night))?`;

const hourPhrase = phrase(String.raw`at (?:noon|${clock})|${number}${suffix}|\d\d:\d\d`);
/** Alone, words like "from 3 to 4" may also mean a price. */
const hourBesideDay = `(?:${hourPhrase}|${phrase(`from ${clock} to ${clock}`)})`;

/** Returns a pattern for whole words, but not after a word like "until", as in "Keep the van until Friday". */
const whole = (pattern: string) =>
  new RegExp(
    String.raw`(?<!\w|\b(?:about|after|before|every|from|last|of|since|to|until) (?:the |this |next ){0,2})(?:${pattern})(?![\w'’])`,
    'i',
  );

/** Matches an hour at the beginning or the end of a text. */
const outerHour = whole(`^${hourPhrase}|${hourPhrase}$`);

/** Each pattern matches a day at the beginning or the end of a text, and everywhere if an hour stands beside it. */
const dayPatterns = dayPhrases.map(([words, dayMeant]) => {
  const day = phrase(words);
  const pattern = `${hourBesideDay} ${day}|${day},? ${hourBesideDay}|^${day}|${day}$`;
  return { pattern: whole(pattern), dayMeant };
});

const anyMonth = `(?:${months.join('|')}|jan|feb|mar|apr|jun|jul|aug|sept?|oct|nov|dec)`;

/** Matches words that mean a time. "May" and "Jan" may also be people. */
const anyTime = new RegExp(
  String.raw`\b(?:${[
    '(?:day|week|weekend|month|year)s?|today|tomorrow|tonight|morning|afternoon|evening|night',
    `${weekdays.join('|')}|mon|tues?|wed|thurs?|fri|sat|sun`,
    String.raw`(?:in|of|\d\.?) ${anyMonth}|${anyMonth} \d+`,
    String.raw`\d+${ordinal}|\d+[./:-]\d+|at \d+|\d+${suffix}`,
  ].join('|')})\b`,
  'i',
);

/** The earliest hour that a number may mean beside these words: "tomorrow evening at 8" is 20:00. */
const earliestHours: [words: RegExp, hour: number][] = [
  // "06:30" can't be in the afternoon.
  [/morning|a\.?m\b|\b0\d?[:.]/i, 0],
  [/noon|p\.?m\b/i, 12],
  [/evening|night/i, 17],
  // Matches every text, so keep it last.
  [/(?:)/, 7],
];

/** Returns the first time on a day that a number like "8:30" may mean. */
function timeOn(day: Time, clock: string, isMeant: (time: Time) => boolean): Time | undefined {
  const [hour = 0, minute] = clock.split(/[:.]/).map(Number);
  const hours = hour > 12 ? [hour] : [hour % 12, (hour % 12) + 12];
  return hours.map((each) => day.withPlainTime({ hour: each, minute })).find(isMeant);
}

/** Removes what surrounds a task, as in ", to call Agnes." */
const trimmed = (text: string) =>
  text
    .replaceAll(/\s+/g, ' ')
    .replace(' ,', ',')
    .replace(/^[ ,:]*(?:(?:to|that) )?/i, '')
    .replace(/ ?[,.!?]? ?$/, '');

/** Removes the words that a pattern matches. `found` is empty if there are none. */
function cut(text: string, pattern: RegExp) {
  const [found = '', ...captured] = pattern.exec(text) ?? [];
  return { found, captured: captured.filter(Boolean), rest: trimmed(text.replace(pattern, '')) };
}

/** Removes an hour from the beginning or the end of a text. */
export const cutHour = (text: string) => cut(text, outerHour);

/**
 * Removes a day from a text. `days` contains the days that may be meant. Without words for a day, an hour means today or
 * tomorrow.
 */
function cutDay(text: string, now: Time) {
  for (const { pattern, dayMeant } of dayPatterns) {
    const { found, captured, rest } = cut(text, pattern);
    if (!found) continue;
    const day = dayMeant(now, ...captured.map((word) => word.toLowerCase()));
    return { found, rest, days: day ? [day] : [] };
  }
  return { found: '', rest: text, days: [now, now.add({ days: 1 })] };
}

interface ParsedTime {
  title: string;
  /** Undefined if the text names no hour. */
  startAt?: string;
  endAt?: string;
  /** Without an hour, this is the end of the day. */
  dueAt?: string;
}

/**
 * Finds a day and an hour in a text like "call Agnes tomorrow at 10:30". The other words become the title. If they mean
 * another time, the text has no date, because a wrong one would be worse.
 */
export function parseTime(spoken: string, timeZone: string, saidAt = Date.now()): ParsedTime {
  const text = trimmed(spoken);
  const untimed = { title: capitalized(text) };
  const now = timeIn(timeZone, saidAt).round({ smallestUnit: 'minute', roundingMode: 'floor' });

  const { found: dayWords, rest, days } = cutDay(text, now);
  const [hourBeside] = whole(hourBesideDay).exec(dayWords) ?? [];
  const { found: hourWords, rest: task } = hourBeside ? { found: hourBeside, rest } : cutHour(rest);
  if ((!dayWords && !hourWords) || anyTime.test(task)) return untimed;

  const [from = '12', to] = hourWords.match(/\d+(?:[:.]\d+)?/g) ?? [];
  const [, earliest] = earliestHours.find(([words]) => words.test(`${dayWords} ${hourWords}`))!;
  const start = hourWords
    ? days
        .map((day) => timeOn(day, from, ({ hour }) => hour >= earliest))
        .find((time) => time && isAfter(time, now))
    : days[0];
  const end =
    start && to ? timeOn(start, to, (time) => isAfter(time, start)) : start?.add({ hours: 1 });
  if (!start || !end) return untimed;

  const title = capitalized(task);
  const hasHour = hourWords || /minute|hour/i.test(dayWords);
  if (!hasHour) return { title, dueAt: writtenTime(start.withPlainTime('23:59')) };
  const startAt = writtenTime(start);
  return { title, startAt, endAt: writtenTime(end), dueAt: startAt };
}
