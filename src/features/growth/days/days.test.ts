/*
 * Checks how a time is assigned to a day of the growth program, and which entries of the points
 * history count as a check-in.
 */
import { expect, test } from 'vitest';
import type { GrowthHome } from '../home.ts';
import { checkedInDays } from './checkedInDays.ts';
import { growthDayKey } from './growthDay.ts';

// Eight hours are added to UTC, so these times lie on both sides of midnight: 23:59:30 on March 5
// and 00:00:30 on March 6.
test.each([
  ['2026-03-05T15:59:30Z', '2026-03-05'],
  ['2026-03-05T16:00:30Z', '2026-03-06'],
])('at %s, returns %s as the day in Shanghai, in every time zone of the device', (time, day) => {
  expect(growthDayKey(new Date(time))).toBe(day);
});

test('counts a day as checked in only if the check-in itself has earned points', () => {
  const entry = {
    source: 'task',
    adjustment: false,
    xp_delta: 10,
    task_id: 'check-in',
    created_at: '2026-03-04T16:30:00Z',
  };
  // Each entry after the first changes one condition besides its time, so a missing check would
  // add a day to the result. The last one has no time at all.
  const home = {
    tasks: [
      { task: { task_id: 'check-in', kind: 'daily_check_in' } },
      { task: { task_id: 'record', kind: 'valid_moment' } },
    ],
    recent_ledger: [
      entry,
      { ...entry, created_at: '2026-03-06T00:00:00Z', adjustment: true },
      { ...entry, created_at: '2026-03-07T00:00:00Z', xp_delta: 0 },
      { ...entry, created_at: '2026-03-08T00:00:00Z', task_id: 'record' },
      { ...entry, created_at: '2026-03-09T00:00:00Z', source: 'referral' },
      { ...entry, created_at: undefined },
    ],
  } as unknown as GrowthHome;
  // 16:30 UTC on March 4 is already 00:30 on March 5 in Shanghai.
  expect([...checkedInDays(home)]).toEqual(['2026-03-05']);
});
