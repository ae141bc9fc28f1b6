/*
 * Runs the check-in of both sample homes and compares the resulting level, tasks and ledger with
 * fixed numbers.
 */
import { expect, test } from 'vitest';
import * as nature from '../natureGrowth/natureHome.ts';
import * as growth from './growthDemoHome.ts';

test('a check-in adds its XP to the sample data of both growth pages', () => {
  const home = growth.checkIn(growth.buildGrowthDemoHome());
  // 480 + 13 = 493, which leaves 700 - 493 = 207, and 193 of 400 XP is 48%.
  expect(home.level).toMatchObject({ total_xp: 493, xp_to_next: 207, progress_percent: 48 });
  expect(home).toMatchObject({ checked_in_today: true, streak_days: 6 });
  expect(home.tasks[0]).toMatchObject({ status: 'completed', earned_xp: 13 });
  const totals = home.recent_ledger.map(({ total_xp }) => total_xp);
  // Each total is the balance after its entry, newest first.
  expect(totals).toEqual([493, 480, 461, 448, 429, 416, 316, 296, 283, 270, 220, 207]);

  const sprout = nature.checkIn(nature.buildNatureDemoHome());
  expect(sprout.level).toMatchObject({ total_xp: 330, xp_to_next: 170, progress_percent: 44 });
  expect(sprout.tasks.at(-1)).toMatchObject({ current_count: 4, target_count: 7 });
});
