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

/** Patterns for days, each with a function that returns the days that may be meant, the earliest first. */
const namesOfDays: [name: RegExp, meaning: (now: Time, words: Words, name: string) => Time[]][] = [
  [phrase(`today|tonight|this(?= ${partOfDay})`), (now) => [now, now.add({ days: 1 })]],
  [phrase('tomorrow'), (now) => [now.add({ days: 1 })]],
  [phrase('(?:the )?day after tomorrow'), (now) => [now.add({ days: 2 })]],
  [phrase('in half an hour'), (now) => [now.add({ minutes: 30 })]],
  [
    phrase(
      `in (?<count>${count}) (?:(?<unit>minute|hour|day|week|month|year)|min)s?(?:(?:['’]s?)? time)?`,
    ),
    (now, { count = '', unit = 'minute' }) => [
      now.add({ [`${unit}s`]: Number(count) || counts.indexOf(count) + 1 || 1 }),
    ],
  ],
  [phrase(`${dayBefore}${numberedDate}(?: of)? (?<month>${month})${year}`), datesOf],
  [phrase(`${dayBefore}(?<month>${month}) ${numberedDate}${year}`), datesOf],
  [phrase(String.raw`${dayBefore}(?<year>\d{4})-(?<month>0[1-9]|1[0-2])-${date}`), datesOf],
  [
    phrase(
      `(?:(?:this |next )?(?<day>${anyWeekday}),?(?: the)?|(?:on|by) the) ${date}${ordinal}(?!${noun})`,
    ),
    (now, { date, day }) =>
      [0, 1, 2]
        .map((months) =>
          now
            .with({ day: 1 })
            .add({ months })
            .with({ day: Number(date) }),
        )
        .filter(({ dayOfWeek }) => !day || weekdays[dayOfWeek - 1]!.startsWith(day)),
  ],
  [
    phrase(
      `(?:next week )?(?:(?:on|this|next) )?(?<day>${weekday}|(?:(?<=(?:on|by|this|next) )|(?<!the )(?=${hourAfter}))${anyWeekday}(?!${noun}))(?: (?:of )?next week)?`,
    ),
    (now, { day = '' }, name) => {
      const ahead = weekdays.findIndex((each) => each.startsWith(day)) + 1 - now.dayOfWeek;
      return [now.add({ days: ahead <= 0 || /next week/i.test(name) ? ahead + 7 : ahead })];
    },
  ],
];

const otherMonth = String.raw`(?:next (?:month|year)|in ${month})\b`;

/** Matches a date like "15/1" or "15.1.", which may also be a price or a count. */
export const numericDate = String.raw`\d\d?(?:/\d\d?|\.\d\d?(?=\.))(?!${noun})`;

// These words beside a day mean another day, as in "Friday next month" or "Monday in two weeks".
const otherDayBefore = new RegExp(String.raw`\b${otherMonth} (?:on )?(?:(?:the|a) \S+ )?$`, 'i');
const otherDayAfter = new RegExp(
  String.raw`^(?: at \S+(?: [ap]m)?)?(?: the \d+${ordinal})?(?: of)? (?:${[
    `and (?:a half|${count} min)`,
    'next week|after next',
    `${otherMonth}|of ${month}\\b`,
    `in ${count} (?:week|month|year)s?`,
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
    .flatMap(([name, meaning]) => {
      const match = [...text.matchAll(name)].find(({ index }) => !isDescription(text, index));
      return match ? [{ match, meaning }] : [];
    })
    .toSorted((one, other) => one.match.index - other.match.index);
  if (!first) return undefined;

  const { match, meaning } = first;
  const [name] = match;
  const words: Words = Object.fromEntries(
    Object.entries(match.groups ?? {}).map(([group, word]) => [group, word?.toLowerCase()]),
  );
  const isOther =
    (words.day ?? words.unit) &&
    (otherDayBefore.test(text.slice(0, match.index)) ||
      otherDayAfter.test(text.slice(match.index + name.length)));
  const days = isOther ? [] : meaning(now, words, name);
  return {
    match,
    // February has no 30th, so Temporal returns another day.
    days: days.filter((day) => day.day === Number(words.date ?? day.day) && !isAfter(now, day)),
  };
}
