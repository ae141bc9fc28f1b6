/*
 * The expected value is undefined whenever the wanted day is already the first one, or there are
 * no days at all.
 */
import { expect, test } from 'vitest';
import { dayToBeginWith } from './schedulesByDay.ts';

test.each([
  [['05', '06'], undefined],
  [['01', '04', '06', '09'], '06'],
  [['01', '04'], '04'],
  [['01'], undefined],
  [[], undefined],
])('on the fifth, with appointments on the days %j, the page begins with %s', (keys, first) => {
  const days = keys.map((key) => ({ key, events: [] }));
  expect(dayToBeginWith(days, '05')).toBe(first);
});
