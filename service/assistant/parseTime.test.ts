/*
 * Tests how parseTime splits a spoken text into a title and a time. The clock is fixed to a
 * Wednesday afternoon in Berlin, so words like "tomorrow" give the same dates on every run. The
 * tables cover texts with an hour, texts with only a day, texts whose time is unclear, and the end
 * of appointments; the last test is about speed.
 */
import { expect, test } from 'vitest';
import { parseTime } from './parseTime.ts';

/** Parses a text that is said on a Wednesday at 16:00. */
const parsed = (text: string) =>
  parseTime(text, 'Europe/Berlin', Date.parse('2026-03-04T16:00+01:00'));

// Without a word like "morning", hours before 7 are ruled out: "at 5" may be 05:00 or 17:00, and
// 17:00 is taken. "At 9" means 09:00, which has passed by 16:00, so it moves to the next day and
// not to 21:00.
test.each([
  ['call Agnes at 5', 'Call Agnes', '2026-03-04T17:00'],
  ['call Agnes at 9', 'Call Agnes', '2026-03-05T09:00'],
  ['call Agnes on Friday at 14:30.', 'Call Agnes', '2026-03-06T14:30'],
  ['tomorrow at 9 to call the dentist', 'Call the dentist', '2026-03-05T09:00'],
  ['meeting tomorrow at 10 with Bo', 'Meeting with Bo', '2026-03-05T10:00'],
  ['meet Bo on Friday at 3 p.m. in the hall', 'Meet Bo in the hall', '2026-03-06T15:00'],
  ['15:30 tomorrow: call Agnes', 'Call Agnes', '2026-03-05T15:30'],
  ['feed the cat tomorrow at 06:30', 'Feed the cat', '2026-03-05T06:30'],
  ['feed the cat on Friday at 5 in the morning', 'Feed the cat', '2026-03-06T05:00'],
  ['lock the workshop tomorrow evening at 8', 'Lock the workshop', '2026-03-05T20:00'],
  ['eat next Wednesday at noon', 'Eat', '2026-03-11T12:00'],
  ['in 10 minutes to turn off the lathe', 'Turn off the lathe', '2026-03-04T16:10'],
  ['see the dentist in two weeks at 9', 'See the dentist', '2026-03-18T09:00'],
  ['on the 1st at 9 call Jan', 'Call Jan', '2026-04-01T09:00'],
  ['call Agnes on March 3 at 9', 'Call Agnes', '2027-03-03T09:00'],
  ['see Agnes on the 9th of March from 11 to 1', 'See Agnes', '2026-03-09T11:00'],
])('reads "%s" as "%s" at %s', (text, title, startAt) => {
  // Compares only a part, because the UTC offset varies: 1 April is already in summer time.
  expect(parsed(text)).toMatchObject({
    title,
    startAt: expect.stringContaining(startAt) as string,
  });
});

test.each([
  ['call Agnes today', 'Call Agnes', '2026-03-04'],
  ['call Agnes tomorrow morning', 'Call Agnes', '2026-03-05'],
  ['finish the slides by Friday', 'Finish the slides', '2026-03-06'],
])('reads "%s" as "%s", due at the end of %s', (text, title, day) => {
  expect(parsed(text)).toEqual({ title, dueAt: `${day}T23:59:00+01:00` });
});

// Here the whole text stays the title. "Tonight" allows only hours from 17 on, and 1 could be
// 01:00 or 13:00, so neither fits. April has no 31st.
test.each([
  'Call Agnes next month at 9',
  'Call Agnes on Fri at 9',
  'Call Agnes on Mar 12 at 9',
  'Call Agnes on 15/1 at 9',
  'Call Agnes at 9 or at 10',
  'Call Agnes tonight at 1',
  'Pay the rent on the 31st of April',
  'Water the plants every Friday',
  'Keep the van until Friday at 9',
  'File the bill of 5 March',
  'Raise the price from 3 to 4',
  'Deliver the cake at 12 Main Street on Friday',
])('takes no date from "%s"', (text) => {
  expect(parsed(text)).toEqual({ title: text });
});

// The end is the first fitting time after the start. With "from 8 to 10 pm", "pm" also applies to
// the 8, which gives 20:00 to 22:00.
test.each([
  ['from 9 to 5', '2026-03-09T17:00'],
  ['from 8 to 10 pm', '2026-03-09T22:00'],
  ['at 9', '2026-03-09T10:00'],
])('ends an appointment "%s" at %s', (hours, endAt) => {
  expect(parsed(`see Agnes on Monday ${hours}`).endAt).toContain(endAt);
});

test('parses a text with thousands of dates quickly', () => {
  // This makes 180,000 characters with a possible date at every step, which would expose a pattern
  // that backtracks too much.
  const dates = 'Monday, 4 January '.repeat(10_000);
  expect(parsed(`${dates}call Ann`).title).toMatch(/^Monday.*call Ann$/);
});
