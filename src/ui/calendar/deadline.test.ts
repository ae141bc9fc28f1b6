import { expect, test } from 'vitest';
import { dueOn } from './deadline.ts';

const evening = new Date(2026, 2, 5, 19, 30);

test.each([
  ['today', 5, new Date(2026, 2, 5, 23, 59)],
  ['tomorrow', 6, new Date(2026, 2, 6, 18, 0)],
])('in the evening a deadline %s is still ahead', (_day, date, due) => {
  expect(dueOn(new Date(2026, 2, date), '18:00', evening.getTime())).toBe(due.toISOString());
});
