import { isDescription, month, numericDate, partOfDay, phrase } from './findDay.ts';

/** A time as the user wrote it. `word` is the number, "noon" or "midnight", and "12" has the hour 12. */
export interface Clock {
  word: string;
  hour: number;
  minute: number;
}

/** Stands for each character of the day in a text, so that no part of the day is taken for an hour. */
const dayMark = '\0';

const digits = String.raw`(?:[01]?\d|2[0-4])`;
const half = String.raw` ?[ap]\.?m\b\.?`;
const clock = String.raw`(?:noon|midnight|${digits}(?:[:.][0-5]\d)?)(?:${half}| o['’]clock)?`;

const hours = phrase(
  [
    // "at 3", "from 3 to 4", "in the morning at 6"
    `(?:in the ${partOfDay} )?(?:at (?<at>${clock})|from (?<from>${clock}) to (?<to>${clock}))`,
    // "3 pm", or beside a day "15:30"
    String.raw`(?<alone>${digits}(?:[:.][0-5]\d)?${half}|(?<=${dayMark},? )${digits}:\d\d|${digits}:\d\d(?= ${dayMark}))`,
    // "in the evening"
    `in the ${partOfDay}`,
  ].join('|'),
);

/** Matches the words after a number that isn't an hour, as in "at 20 degrees" or "at 2 euros". */
const amount = /^ ?(?:[€$£%°]|(?:euros?|dollars?|pounds?|cents?|percent|degrees)\b)/i;

/** Whether a match of `hours` is a time, and not an address, a count or a price. */
function isHour(text: string, { 0: words, index }: RegExpExecArray, hasDay: boolean): boolean {
  if (isDescription(text, index)) return false;
  const after = text.slice(index + words.length);
  if (amount.test(after)) return false;
  const isInside = /\p{L}/u.test(text.slice(0, index)) && /\p{L}/u.test(after);
  // "Deliver the cake at 12 Main Street"
  const isAddress = isInside && /^at \d+$/i.test(words) && /^ (?!I\b)\p{Lu}/u.test(after);
  if (isAddress) return false;
  if (hasDay) return true;
  // "Find a table from 3 to 4 people"
  const isCount = /^from \d+ to \d+$/i.test(words);
  // "Order 30 trays at 4.50 from Luis"
  const isPrice = isInside && /^at \d+\.(?!00|15|30|45)\d+$/i.test(words);
  return !isCount && !isPrice;
}

/** Splits a time like "9.30 pm" into its hour and minute. */
function readClock(words: string): Clock {
  const [word = '', minute = '0'] = words.toLowerCase().match(/\d+|noon|midnight/g)!;
  return { word, hour: { noon: 12, midnight: 24 }[word] ?? Number(word), minute: Number(minute) };
}

/**
 * Finds the first hour in a text. `day` is the day that `findDay` has found there. `from` and `to` are undefined for
 * words like "in the evening".
 */
export function findHour(text: string, day?: RegExpExecArray) {
  const withoutDay = day
    ? text.slice(0, day.index) +
      dayMark.repeat(day[0].length) +
      text.slice(day.index + day[0].length)
    : text;
  const match = [...withoutDay.matchAll(hours)].find((each) =>
    isHour(withoutDay, each, day !== undefined),
  );
  if (!match) return undefined;
  const { at, alone, from = at ?? alone, to } = match.groups!;
  return { match, from: from ? readClock(from) : undefined, to: to ? readClock(to) : undefined };
}

/** Matches words that mean a time, but no certain day. */
const vague = new RegExp(
  String.raw`(?<topic>\b(?:for|about) )?\b(?:${[
    '(?:this|next) (?:week|weekend|month|year)',
    '(?:at|on|over) the weekend',
    `in ${month}`,
    `(?:first|day|end) of (?:the )?(?:week|month|year|${month})`,
    String.raw`in (?:a few|a couple of|half a|\S+) (?:day|week|month|year)s?`,
    'after next|from now',
    `(?<!at )${numericDate}`,
  ].join('|')})\b(?!['’])`,
  'giu',
);

/**
 * Whether a text names a time that is too vague for a date, such as "next week". After an hour and "for" or "about",
 * such words only describe something, as in "at 5 to send the plan for next week".
 */
export const isVague = (text: string): boolean =>
  [...text.matchAll(vague)].some(
    ({ groups, index }) => !groups!.topic || text.slice(0, index).search(hours) < 0,
  );
