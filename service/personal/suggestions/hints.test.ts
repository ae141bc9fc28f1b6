/*
 * Feeds single English lines to `hintsIn` and checks the kinds, titles and times of the hints. The
 * last test also shifts the time of speaking away from the time at which it runs.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, test } from 'vitest';
import { hintsIn } from './hints.ts';

// Ruth is passed as a speaker and “Friday” is excluded by `noTerm`, so only “Mill Lane” is a
// hotword. “Keller” follows a full stop, which `term` doesn't accept.
test.each([
  ['My friend Ann Lee moved.', true, ['relation']],
  ['Mara is Idris’s sister.', true, ['relationEdge']],
  ['I will water the plants.', true, ['todo']],
  ['I will water the plants.', false, []],
  ['I’ll see the dentist tomorrow at 10.', true, ['scheduleEvent']],
  ['Let us meet tomorrow at 3 pm.', true, ['scheduleEvent']],
  ['My goal is to swim every week.', true, ['goal']],
  ['We move to Mill Lane on Friday, says Ruth.', true, ['hotword']],
  ['Please call Mrs. Keller.', true, []],
])('finds in “%s” (said by the user: %s) the hints %j', (line, isOwn, kinds) => {
  expect(hintsIn(line, Date.now(), 'UTC', isOwn, ['Ruth']).map((hint) => hint.case)).toEqual(kinds);
});

// The full stop in “$4.50” has no space after it, and `sentenceEnd` exempts those after “Dr” and
// “p.m”, so none of them cuts a promise short.
test.each([
  ['I’ll see Dr. Brown. He knows.', 'See Dr. Brown'],
  ['I will pay $4.50 to Anna.', 'Pay $4.50 to Anna'],
  ['I’ll call at 10.30 p.m. tomorrow, Mara.', 'Call, Mara'],
])('takes from “%s” the promise “%s”', (line, title) => {
  expect(hintsIn(line, Date.now(), 'UTC', true)[0]).toMatchObject({
    value: { content: { title } },
  });
});

test('counts “tomorrow” from the day of the conversation, and suggests no appointment in the past', () => {
  const today = new Date();
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions();
  const noon = (days: number) =>
    new Date(today.getFullYear(), today.getMonth(), today.getDate() + days, 12);
  const hints = (days: number, line: string) => hintsIn(line, noon(days).getTime(), timeZone, true);
  expect(hints(2, 'I’ll see the dentist tomorrow at 12.')).toMatchObject([
    { value: { content: { startAt: timestampFromDate(noon(3)) } } },
  ]);
  expect(hints(-3, 'I’ll see the dentist tomorrow at 12.')).toEqual([]);
  // Said 90 seconds ago, “in a minute” was 30 seconds ago, so the appointment has already begun.
  expect(hintsIn('I’ll be back in a minute.', Date.now() - 90_000, timeZone, true)).toEqual([]);
  // Without an hour it is a to-do, which is kept even though its day has passed.
  expect(hints(-3, 'I’ll ring the dentist tomorrow.')).toMatchObject([
    { value: { content: { dueAt: timestampFromDate(new Date(noon(-2).setHours(23, 59))) } } },
  ]);
});
