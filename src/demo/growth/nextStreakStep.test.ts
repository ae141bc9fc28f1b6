/*
 * Runs nextStreakStep on homes that hold a single streak task and compares the days left and the
 * XP with the expected step. The results are computed while the table below is built, before a
 * test body runs, so an exception in nextStreakStep stops the whole file from loading instead of
 * failing one row.
 */
import { expect, test } from 'vitest';
import type { GrowthHome } from '#features/growth/home.ts';
import { nextStreakStep } from './nextStreakStep.ts';

/**
 * Gives 3 days for 30 XP, 7 for 70 and 14 for 140, so a streak of 5 is 7 - 5 = 2 days away from 70
 * XP.
 */
const steps = [3, 7, 14].map((target_count) => ({ target_count, xp_reward: target_count * 10 }));
/**
 * The fields of task and progress are spread after the defaults and replace them. With no tiers
 * and no condition, the target is the 9 set here, so a streak of 1 leaves 8 days.
 */
const next = (streak_days: number, task: object, progress: object = {}) =>
  nextStreakStep({
    streak_days,
    level: { current: { level: 1 } },
    tasks: [
      {
        status: 'in_progress',
        current_count: 0,
        target_count: 9,
        ...progress,
        task: {
          kind: 'streak_active',
          active: true,
          min_level: 1,
          xp_reward: 5,
          tiers: [],
          condition: { kind: 'none' },
          ...task,
        },
      },
    ],
  } as unknown as GrowthHome);

test.each([
  ['returns the nearest step', next(5, { tiers: steps }), { days: 2, xp: 70 }],
  [
    'skips steps without a reward',
    next(5, { tiers: [{ target_count: 6, xp_reward: 0 }, ...steps] }),
    { days: 2, xp: 70 },
  ],
  [
    'uses the days of the condition',
    next(1, { condition: { kind: 'streak', target_days: 4 } }),
    { days: 3, xp: 5 },
  ],
  ['uses the days of the task if it has no condition', next(1, {}), { days: 8, xp: 5 }],
  ['returns undefined for a completed task', next(1, {}, { status: 'completed' }), undefined],
])('%s', (_what, step, expected) => {
  expect(step).toEqual(expected);
});
