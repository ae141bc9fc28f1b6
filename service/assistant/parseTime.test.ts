import { expect, test } from 'vitest';
import { parseTime } from './parseTime.ts';

test.each([
  ['tomorrow at 9 to call the dentist', 'Call the dentist', '2026-03-05T09:00'],
  ['call Agnes on Friday at 14:30.', 'Call Agnes', '2026-03-06T14:30'],
  ['oil the lathe next Wednesday', 'Oil the lathe', '2026-03-11T10:00'],
  ['water the plants in 3 days at 8 pm', 'Water the plants', '2026-03-07T20:00'],
  ['call Agnes today at 12 am', 'Call Agnes', '2026-03-05T00:00'],
  ['eat on Friday at 12 pm', 'Eat', '2026-03-06T12:00'],
  ['call Agnes at 17:30', 'Call Agnes', '2026-03-04T17:30'],
  ['call Agnes at 14:30', 'Call Agnes', '2026-03-05T14:30'],
  ['call back today', 'Call back', '2026-03-04T10:00'],
  ['tidy the Fridays folder', 'Tidy the Fridays folder', '2026-03-05T10:00'],
])('"%s" is %s at %s', (text, title, startAt) => {
  const read = parseTime(text, 'Europe/Berlin', Date.parse('2026-03-04T15:00:00Z'));
  expect(read).toMatchObject({ title, startAt: expect.stringContaining(startAt) as string });
});

test('the hour holds on the day when the clocks change', () => {
  const said = Date.parse('2026-03-07T20:00:00Z');
  const { startAt } = parseTime('call Ann tomorrow at 9', 'America/Los_Angeles', said);
  expect(startAt).toBe('2026-03-08T09:00:00-07:00');
});
