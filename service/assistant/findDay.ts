import { Temporal } from 'temporal-polyfill';

export type Time = Temporal.ZonedDateTime;

export const isAfter = (one: Time, other: Time) => Temporal.ZonedDateTime.compare(one, other) > 0;

export const weekdays = 'monday tuesday wednesday thursday friday saturday sunday'.split(' ');
const months = Array.from({ length: 12 }, (_, month) =>
  new Date(2000, month).toLocaleString('en', { month: 'long' }).toLowerCase(),
);
const counts =
  'one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen twenty'.split(
    ' ',
  );

export const partOfDay = '(?:morning|afternoon|evening|night)';
const weekday = `(?:${weekdays.join('|')})`;
/** Use this only beside a date, an hour or a word like "on", because "sat" and "sun" are also other words. */
const anyWeekday = `(?:${weekday}|mon|tues?|wed|thurs?|fri|sat|sun)`;
export const month = `(?:${months.flatMap((name) => [name, name.slice(0, 3)]).join('|')}|sept)`;
const count = String.raw`(?:an?|\d{1,3}|${counts.join('|')})`;
const date = String.raw`(?<date>[12]\d|3[01]|0?[1-9])`;
const ordinal = '(?:st|nd|rd|th)';
const numberedDate = String.raw`(?:the )?${date}(?:${ordinal}|\.)?`;
const dayBefore = `(?:(?:this |next )?${anyWeekday},? )?`;
const year = String.raw`(?:,? (?<year>\d{4}|next year))?`;

/** Returns a pattern for whole words, optionally followed by a part of the day. */
export const phrase = (words: string) =>
  new RegExp(
    String.raw`(?<![\p{L}\d])(?:(?:on|by|before) )?(?:${words})(?: (?:in the |at )?${partOfDay})?(?!['’]?[\p{L}\d])`,
    'giu',
  );

/** Matches a noun after a word like "3rd" or "sun", as in "on the 3rd floor" or "on sun protection". */
export const noun = String.raw`[ -](?!(?:at|for|from|in|that|to|with|${partOfDay})\b)\p{L}`;

/** Matches a word and an hour, as in "Fri at 9" or "Fri 9:30". */
const hourAfter = String.raw`\p{L}+ (?:at \d|\d\d?(?::\d| ?[ap]m))`;

/** The named groups of the patterns for days, in lower case. */
type Words = Partial<Record<'count' | 'unit' | 'date' | 'month' | 'year' | 'day', string>>;

/** Returns this date in each of the next years. The next 29 February may be eight years away. */
function datesOf(now: Time, { date, month = '', year }: Words): Time[] {
  const name = month.slice(0, 3);
  const number = Number(month) || months.findIndex((each) => each.startsWith(name)) + 1;
  const years = year
    ? [Number(year) || now.year + 1]
    : Array.from({ length: 9 }, (_, ahead) => now.year + ahead);
  return years.map((year) => now.with({ year, month: number, day: Number(date) }));
}

/** Returns this date in the next months, if it is on the right day of the week. */
function daysOfMonths(now: Time, { date, day }: Words): Time[] {
  const firstOfMonth = now.with({ day: 1 });
  return [0, 1, 2]
    .map((months) => firstOfMonth.add({ months }).with({ day: Number(date) }))
    .filter(({ dayOfWeek }) => !day || weekdays[dayOfWeek - 1]!.startsWith(day));
}

function nextWeekday(now: Time, { day = '' }: Words, name: string): Time[] {
  const ahead = weekdays.findIndex((each) => each.startsWith(day)) + 1 - now.dayOfWeek;
  return [now.add({ days: ahead <= 0 || /next week/i.test(name) ? ahead + 7 : ahead })];
}

function afterTime(now: Time, { count = '', unit = 'minute' }: Words): Time[] {
  return [now.add({ [`${unit}s`]: Number(count) || counts.indexOf(count) + 1 || 1 })];
}

/** Patterns for days, each with a function that returns the days that may be meant, the earliest first. */
const namesOfDays: [name: RegExp, daysMeant: (now: Time, words: Words, name: string) => Time[]][] =
  [
    // "today", "this evening". "Today at 12 am" means the beginning of the next day.
    [phrase(`today|tonight|this(?= ${partOfDay})`), (now) => [now, now.add({ days: 1 })]],
    [phrase('tomorrow'), (now) => [now.add({ days: 1 })]],
    [phrase('(?:the )?day after tomorrow'), (now) => [now.add({ days: 2 })]],
    [phrase('in half an hour'), (now) => [now.add({ minutes: 30 })]],
    // "in 20 min", "in two weeks’ time"
    [
      phrase(
        `in (?<count>${count}) (?:(?<unit>minute|hour|day|week|month|year)|min)s?(?:(?:['’]s?)? time)?`,
      ),
      afterTime,
    ],
    // "Monday, 4th of January 2027"
    [phrase(`${dayBefore}${numberedDate}(?: of)? (?<month>${month})${year}`), datesOf],
    // "March 18th next year"
    [phrase(`${dayBefore}(?<month>${month}) ${numberedDate}${year}`), datesOf],
    // "2027-03-05"
    [phrase(String.raw`${dayBefore}(?<year>\d{4})-(?<month>0[1-9]|1[0-2])-${date}`), datesOf],
    // "on the 15th", "Tuesday the 10th", but not "on the 3rd floor"
    [
      phrase(
        `(?:(?:this |next )?(?<day>${anyWeekday}),?(?: the)?|(?:on|by) the) ${date}${ordinal}(?!${noun})`,
      ),
      daysOfMonths,
    ],
    // "Friday", "next week on Thursday", "Fri at 9", but not "the sun at 9"
    [
      phrase(
        `(?:next week )?(?:(?:on|this|next) )?(?<day>${weekday}|(?:(?<=(?:on|by|this|next) )|(?<!the )(?=${hourAfter}))${anyWeekday}(?!${noun}))(?: (?:of )?next week)?`,
      ),
      nextWeekday,
    ],
  ];

const otherMonth = String.raw`(?:next (?:month|year)|in ${month})\b`;

/** Matches a date like "15/1" or "15.1.", which may also be a price or a count. */
export const numericDate = String.raw`\d\d?(?:/\d\d?|\.\d\d?(?=\.))(?!${noun})`;

/** Matches words before a day that change its meaning, as in "next month on the first Friday". */
const otherDayBefore = new RegExp(String.raw`\b${otherMonth} (?:on )?(?:(?:the|a) \S+ )?$`, 'i');

/**
 * Matches words after a day that change its meaning, such as "or two" after "in a week". An hour may stand between them.
 */
const otherDayAfter = new RegExp(
  String.raw`^(?: at \S+(?: [ap]m)?)?(?: the \d+${ordinal})?(?: of)? (?:${[
    // "in an hour and a half", "in 2 hours and 30 minutes"
    `and (?:a half|${count} min)`,
    // "the Friday after next"
    'next week|after next',
    // "Friday next month", "the second Tuesday of April"
    `${otherMonth}|of ${month}\\b`,
    // "Monday in two weeks"
    `in ${count} (?:week|month|year)s?`,
    // "in two weeks on Monday", "in two months on the 5th"
    `on (?:${weekday}(?!['’])|the \\d+${ordinal}(?!${noun}))`,
  ].join('|')})|^,? ${numericDate}|^ or ${count}\b`,
  'iu',
);

const description = new RegExp(
  String.raw`\b(?:of|from|until|about) (?:the |(?:${weekday}|today|tomorrow),? )?$`,
  'i',
);

/** Whether a day or hour only describes something, as in "the bill of 5 March" or "until Friday at 9". */
export const isDescription = (text: string, index: number) =>
  description.test(text.slice(Math.max(0, index - 50), index));

/** Finds the first day in a text. `days` is empty if the words mean no certain day. */
export function findDay(text: string, now: Time) {
  const [first] = namesOfDays
    .flatMap(([name, daysMeant]) => {
      const match = [...text.matchAll(name)].find(({ index }) => !isDescription(text, index));
      return match ? [{ match, daysMeant }] : [];
    })
    .toSorted((one, other) => one.match.index - other.match.index);
  if (!first) return undefined;

  const { match, daysMeant } = first;
  const [name] = match;
  const words: Words = Object.fromEntries(
    Object.entries(match.groups ?? {}).map(([group, word]) => [group, word?.toLowerCase()]),
  );
  const isOther =
    (words.day ?? words.unit) &&
    (otherDayBefore.test(text.slice(0, match.index)) ||
      otherDayAfter.test(text.slice(match.index + name.length)));
  const days = isOther ? [] : daysMeant(now, words, name);
  return {
    match,
    /** Set for words like "in 20 minutes", which mean a time and not only a day. */
    isExact: /^in .*(?:min|hour)/i.test(name),
    // February has no 30th, so Temporal returns another day.
    days: days.filter((day) => day.day === Number(words.date ?? day.day) && !isAfter(now, day)),
  };
}
