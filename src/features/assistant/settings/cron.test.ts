/*
 * Checks the conversion between cron expressions and the schedules that the form offers, and the
 * looser test for custom expressions.
 */
import { expect, test } from 'vitest';
import { formatRoutineCron, isValidCustomCron, parseRoutineCron } from './cron.ts';

// Day 7 is folded into 0 and the days are sorted, so "6,7" gives [0, 6]. "1-7" covers all seven
// days and thus becomes a daily schedule. Undefined means that the expression must be treated as
// custom.
test.each([
  ['0 8 * * 1-5', { kind: 'weekdays', hour: 8, minute: 0 }],
  ['0 9 * * 1,2,3,4,5', { kind: 'weekdays', hour: 9, minute: 0 }],
  [' 30  07 * * * ', { kind: 'daily', hour: 7, minute: 30 }],
  ['0 9 * * 1-7', { kind: 'daily', hour: 9, minute: 0 }],
  ['0 9 * * 6,7', { kind: 'weekly', days: [0, 6], hour: 9, minute: 0 }],
  ['*/5 * * * *', undefined],
  ['0 9 1 * *', undefined],
  ['0 9 * * MON', undefined],
  ['0 9 * * 10', undefined],
  ['0 9 * * 5-2', undefined],
  ['0 9 * * 1,', undefined],
  ['60 9 * * *', undefined],
  ['0 24 * * *', undefined],
  ['0 9 * * * *', undefined],
])('parses "%s" if the form offers such a schedule', (cron, schedule) =>
  expect(parseRoutineCron(cron)).toEqual(schedule),
);

test('formats a schedule as a cron expression', () => {
  const weekly = { kind: 'weekly', hour: 9, minute: 5 } as const;
  // The repeated 3 appears once, and the days come out in ascending order.
  expect(formatRoutineCron({ ...weekly, days: [3, 1, 3] })).toBe('5 9 * * 1,3');
  expect(formatRoutineCron({ ...weekly, kind: 'daily' })).toBe('5 9 * * *');
  expect(() => formatRoutineCron({ ...weekly, days: [] })).toThrow('at least one day');
});

// The last expression has five valid fields, but its 9 characters plus 120 spaces make 129, one
// above the limit of 128, which applies before trimming.
test.each([
  ['*/15 8-18 * * 1', true],
  ['0 9 * *', false],
  ['0 9 * * MON', false],
  [`0 9 * * *${' '.repeat(120)}`, false],
])('decides whether the custom schedule "%s" may be saved: %s', (text, isValid) =>
  expect(isValidCustomCron(text)).toBe(isValid),
);
