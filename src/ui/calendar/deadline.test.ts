/*
 * Checks deadlines around the end of a day against fixed times, so that the results don't depend
 * on the current time.
 */
import { expect, test } from 'vitest';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { dayOfTime, dueOn } from './deadline.ts';

const evening = new Date(2026, 2, 5, 19, 30);

// At 19:30, 18:00 is over on 5 March, so that deadline moves to 23:59. On 6 March it stays.
test.each([
  ['today', 5, new Date(2026, 2, 5, 23, 59)],
  ['tomorrow', 6, new Date(2026, 2, 6, 18, 0)],
])(
  'sets a deadline that is still ahead if the user chooses %s in the evening',
  (_day, date, due) => {
    expect(dueOn(new Date(2026, 2, date), '18:00', evening.getTime())).toBe(due.toISOString());
  },
);

test.each([
  ['a time soon after midnight', '00:10', '2026-12-31T23:55', '2027-01-01'],
  ['a time that is over', '01:00', '2026-03-28T23:00', '2026-03-29'],
  ['a time that is still to come', '18:00', '2026-03-28T12:00', '2026-03-28'],
])('finds the next day with %s', (_, time, now, day) => {
  expect(isoDayKey(dayOfTime(time, new Date(now)))).toBe(day);
});
