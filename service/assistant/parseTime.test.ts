import { expect, test } from 'vitest';
import { parseTime } from './parseTime.ts';

test.each([
  ['tomorrow at 9 to call the dentist', 'Call the dentist', '2026-03-05T09:00'],
  ['call Agnes on Friday at 14:30.', 'Call Agnes', '2026-03-06T14:30'],
  ['oil the lathe next Wednesday', 'Oil the lathe', '2026-03-11T10:00'],
  ['water the plants in 3 days at 8 pm', 'Water the plants', '2026-03-07T20:00'],
  ['call Agnes today at 12 am', 'Call Agnes', '2026-03-05T00:00'],
  ['eat on Friday at 12 pm', 'Eat', '2026-03-06T12:00'],
  ['call Agnes tomorrow at 3', 'Call Agnes', '2026-03-05T15:00'],
  ['feed the cat tomorrow morning at 6', 'Feed the cat', '2026-03-05T06:00'],
  ['feed the cat on Friday at 5 in the morning', 'Feed the cat', '2026-03-06T05:00'],
  ['call Agnes at 5', 'Call Agnes', '2026-03-04T17:00'],
  ['tonight at 8 to lock the workshop', 'Lock the workshop', '2026-03-04T20:00'],
  ['lock the workshop this evening at 9 o’clock', 'Lock the workshop', '2026-03-04T21:00'],
  ['look at the moon tonight at 1', 'Look at the moon', '2026-03-05T01:00'],
  ['wish her well tonight at 12', 'Wish her well', '2026-03-05T00:00'],
  ['lock the workshop tomorrow night at 9', 'Lock the workshop', '2026-03-05T21:00'],
  ['call Agnes at 9.30 p.m.', 'Call Agnes', '2026-03-04T21:30'],
  ['on Monday, 4 January at 9, call Agnes', 'Call Agnes', '2027-01-04T09:00'],
  ['call Agnes on March 18th at 9', 'Call Agnes', '2026-03-18T09:00'],
  ['call Agnes on 18 March 2028 at 9', 'Call Agnes', '2028-03-18T09:00'],
  ['call Agnes on 29 February at 9', 'Call Agnes', '2028-02-29T09:00'],
  ['call Agnes the day after tomorrow at noon', 'Call Agnes', '2026-03-06T12:00'],
  ['in 10 minutes to turn off the lathe', 'Turn off the lathe', '2026-03-04T16:10'],
  ['tomorrow at 9 that Bo comes on Friday at 10', 'Bo comes on Friday at 10', '2026-03-05T09:00'],
  ['on Monday at 9 to send the bill of 5 March', 'Send the bill of 5 March', '2026-03-09T09:00'],
  ['call Agnes in 2 weeks at 9', 'Call Agnes', '2026-03-18T09:00'],
  ['call Agnes in two weeks at 9', 'Call Agnes', '2026-03-18T09:00'],
  ['call Agnes in one week at 9', 'Call Agnes', '2026-03-11T09:00'],
  ['in two months at 9 to renew my passport', 'Renew my passport', '2026-05-04T09:00'],
  ['renew my passport in a year', 'Renew my passport', '2027-03-04T10:00'],
  ['call Agnes in fifteen minutes', 'Call Agnes', '2026-03-04T16:15'],
  ['call Agnes in two weeks’ time at 9', 'Call Agnes', '2026-03-18T09:00'],
  ['read today’s paper today at 5', 'Read today’s paper', '2026-03-04T17:00'],
  ['today at 5 list what I do every day', 'List what I do every day', '2026-03-04T17:00'],
  ['call Agnes today at 9', 'Call Agnes', '2026-03-04T21:00'],
  ['call Agnes at 9', 'Call Agnes', '2026-03-05T09:00'],
  ['call Agnes at 17:30', 'Call Agnes', '2026-03-04T17:30'],
  ['call Agnes at 14:30', 'Call Agnes', '2026-03-05T14:30'],
  ['call back today', 'Call back', '2026-03-04T17:00'],
  ['meet Agnes tomorrow afternoon', 'Meet Agnes', '2026-03-05T15:00'],
  ['feed the cat tomorrow at 06:30', 'Feed the cat', '2026-03-05T06:30'],
  ['in the morning at 6 feed the cat', 'Feed the cat', '2026-03-05T06:00'],
  ['call Agnes in the evening', 'Call Agnes', '2026-03-04T19:00'],
  ['call Agnes in the morning', 'Call Agnes', '2026-03-05T10:00'],
  ['next week on Thursday call Agnes', 'Call Agnes', '2026-03-12T10:00'],
  [
    'call Agnes on Friday to plan the trip next month',
    'Call Agnes to plan the trip next month',
    '2026-03-06T10:00',
  ],
  ['raise the price from 3 to 4 at 9', 'Raise the price from 3 to 4', '2026-03-05T09:00'],
  ['call Agnes in the afternoon from 1 to 2', 'Call Agnes', '2026-03-05T13:00'],
  ['call Agnes from 3 to 4 pm', 'Call Agnes', '2026-03-05T15:00'],
  ['call Agnes on 5 March next year at 9', 'Call Agnes', '2027-03-05T09:00'],
  ['wait on Friday at 9 next to the gate', 'Wait next to the gate', '2026-03-06T09:00'],
  ['call Agnes on 2027-03-05 at 9', 'Call Agnes', '2027-03-05T09:00'],
  ['book a table for 5 May', 'Book a table for 5 May', '2026-05-05T10:00'],
  ['book a table for Friday at 8 pm', 'Book a table for Friday', '2026-03-06T20:00'],
  ['see the dentist on the 15th at 9', 'See the dentist', '2026-03-15T09:00'],
  ['see the dentist on the 3rd to fill a tooth', 'See the dentist to fill a tooth', '2026-04-03'],
  ['see the dentist on the 3rd floor at 9', 'See the dentist on the 3rd floor', '2026-03-05T09:00'],
  ['call Agnes on Fri at 3pm', 'Call Agnes', '2026-03-06T15:00'],
  ['call Agnes Fri at 9', 'Call Agnes', '2026-03-06T09:00'],
  ['call Agnes on Fri 20 March at 9', 'Call Agnes', '2026-03-20T09:00'],
  ['look at the sun at 9', 'Look at the sun', '2026-03-05T09:00'],
  ['talk on sun protection tomorrow at 9', 'Talk on sun protection', '2026-03-05T09:00'],
  ['at 5 to send the plan for next week', 'Send the plan for next week', '2026-03-04T17:00'],
  ['tomorrow 3pm call Agnes', 'Call Agnes', '2026-03-05T15:00'],
  ['call Agnes tomorrow 15:30', 'Call Agnes', '2026-03-05T15:30'],
  ['15:30 tomorrow: call Agnes', 'Call Agnes', '2026-03-05T15:30'],
  ['book a table for Friday 20:00', 'Book a table for Friday', '2026-03-06T20:00'],
  ['see the dentist on the 4th at 9', 'See the dentist', '2026-04-04T09:00'],
  ['see the dentist on 4 March at 9', 'See the dentist', '2027-03-04T09:00'],
  [
    'deliver the cake at 12 Main Street on Friday',
    'Deliver the cake at 12 Main Street',
    '2026-03-06T10:00',
  ],
  ['tomorrow at 9 Bo comes', 'Bo comes', '2026-03-05T09:00'],
  ['fetch Ann at 4.30 from school', 'Fetch Ann from school', '2026-03-04T16:30'],
  ['ask about Friday’s party tomorrow at 9', 'Ask about Friday’s party', '2026-03-05T09:00'],
  ['see the dentist on Tuesday the 10th at 3', 'See the dentist', '2026-03-10T15:00'],
  ['see the dentist next Friday, 20 March, at 9', 'See the dentist', '2026-03-20T09:00'],
  ['see the dentist on 1. April at 9', 'See the dentist', '2026-04-01T09:00'],
  [
    'call Agnes on Friday, on Monday she is away',
    'Call Agnes, on Monday she is away',
    '2026-03-06',
  ],
  ['in 20 min to turn off the oven', 'Turn off the oven', '2026-03-04T16:20'],
  ['in half an hour to turn off the oven', 'Turn off the oven', '2026-03-04T16:30'],
  ['in 10 minutes ask on Monday’s offer', 'Ask on Monday’s offer', '2026-03-04T16:10'],
  ['bake at 20 degrees tomorrow at 9', 'Bake at 20 degrees', '2026-03-05T09:00'],
  ['send the bill of March on Friday', 'Send the bill of March', '2026-03-06T10:00'],
  ['file the taxes before Friday at 9', 'File the taxes', '2026-03-06T09:00'],
])('reads "%s" as "%s" at %s', (text, title, startAt) => {
  const read = parseTime(text, 'Europe/Berlin', Date.parse('2026-03-04T15:00:00Z'));
  expect(read).toMatchObject({ title, startAt: expect.stringContaining(startAt) as string });
});

test.each([
  ['from 3 to 4', '15:00', '16:00'],
  ['from 9:30 to 11', '09:30', '11:00'],
  ['from 9 to 5', '09:00', '17:00'],
  ['from 10 to 2 pm', '10:00', '14:00'],
  ['from 8 to 10 pm', '20:00', '22:00'],
  ['from 9 to 17:15', '09:00', '17:15'],
])('reads “%s” as %s to %s', (hours, start, end) => {
  const read = parseTime(`see Agnes ${hours} on 9 March`, 'UTC', Date.parse('2026-03-04T15:00Z'));
  const [startAt, endAt] = [`2026-03-09T${start}:00+00:00`, `2026-03-09T${end}:00+00:00`];
  expect(read).toMatchObject({ title: 'See Agnes', startAt, endAt });
});

test.each([
  'Call Agnes next month at 9',
  'See the dentist next week at 14:30',
  'See the dentist on the 15th of next month at 9',
  'See the dentist on Friday next month',
  'See the dentist next month on the first Friday at 9',
  'See the dentist on the first Friday in March',
  'See the dentist on Friday at 3 pm next month',
  'Find a table from 3 to 4 people',
  'Plan the fair in May at 9',
  'File the bill of 5 March',
  'Send the report from Monday, 9 March',
  'Keep the van until tomorrow',
  'Keep the van until Friday at 9',
  'See Agnes in March',
  'Plan the fair for next year',
  'Read today’s paper',
  'Tidy the Fridays folder',
  'Buy 5 marbles',
  'Finish by 31 April',
  'Plan an appointment for next week at 10',
  'Order 30 trays at 4.50 from Luis',
  'Deliver the cake at 12 Main Street',
  'See the dentist on 15/1 at 9',
  'See the dentist two weeks from now at 9',
  'See the dentist in a few days at 9',
  'See the dentist in a week or two at 9',
  'See the dentist the week after next at 9',
  'Call Agnes on the weekend at 9',
  'Pay the rent at the end of the month at 9',
  'See the dentist on Monday in two weeks at 9',
  'See the dentist in two weeks on Monday at 9',
  'See the dentist on Friday in two months at 9',
  'See the dentist in two months on the 5th at 9',
  'See the dentist on the second Tuesday of April at 9',
  'See the dentist on Tuesday the 11th at 9',
  'See the dentist on 15.1. at 9',
  'See the dentist on Friday 15/1 at 9',
  'Pay the rent on the last day of March at 9',
  'Order 12 rolls at 2 euros',
  'Call Agnes in 2 hours and 30 minutes',
  'Call Agnes in an hour and a half',
  'Call Agnes on 4 March 2020 at 9',
])('takes no date from "%s"', (text) => {
  const said = Date.parse('2026-03-04T15:00:00Z');
  expect(parseTime(text, 'Europe/Berlin', said)).toEqual({ title: text, hasHour: false });
});

test.each([
  ['call back today', '16:00', '2026-03-04T23:59'],
  ['lock the workshop tonight', '23:10', '2026-03-04T23:59'],
  ['call back in the morning', '23:10', '2026-03-05T23:59'],
  ['call back by Friday', '16:00', '2026-03-06T23:59'],
  ['call back today at 5', '16:00', '2026-03-04T17:00'],
])('reads "%s" at %s as due at %s', (text, hour, dueAt) => {
  const read = parseTime(text, 'Europe/Berlin', Date.parse(`2026-03-04T${hour}:00+01:00`));
  expect(read.dueAt).toContain(dueAt);
});

test.each([
  ['at 9', '2026-03-08T09:00:00-07:00', '2026-03-08T10:00:00-07:00'],
  ['at 1:30 am', '2026-03-08T01:30:00-08:00', '2026-03-08T03:30:00-07:00'],
  ['at 2:30 am', '2026-03-08T03:30:00-07:00', '2026-03-08T04:30:00-07:00'],
])('reads "%s" as %s on the day when daylight saving time begins', (hour, startAt, endAt) => {
  const said = Date.parse('2026-03-07T20:00:00Z');
  const read = parseTime(`call Ann tomorrow ${hour}`, 'America/Los_Angeles', said);
  expect(read).toMatchObject({ startAt, endAt });
});

test('parses a text with thousands of dates quickly', () => {
  const dates = 'Monday, 4 January '.repeat(10_000);
  expect(parseTime(`${dates}call Ann`, 'UTC').title).toMatch(/^Monday.*call Ann$/);
});
