/*
 * Checks how tasks are selected, summed and measured against their tiers. Each case builds its
 * records with `entry`, overriding only the fields that matter, so the defaults describe a plain
 * daily task that is active, open to level 1 and worth 10 points. Changing a default shifts the
 * expected values of several cases.
 */
import { expect, test } from 'vitest';
import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';
import { dailyTasks, growthTasks, isTaskDone, nextTier, todayXp } from './openTasks.ts';

/**
 * The overrides replace whole fields, so a passed `tiers` array takes the place of the empty one.
 * Progress fields go in the second argument, because `task` is set after them.
 */
const entry = (task: object = {}, progress: object = {}) =>
  ({
    current_count: 0,
    target_count: 1,
    earned_xp: 0,
    status: 'in_progress',
    capped: false,
    ...progress,
    task: {
      kind: 'valid_moment',
      period: 'daily',
      active: true,
      min_level: 1,
      sort_order: 0,
      daily_xp_cap: 0,
      xp_reward: 10,
      tiers: [],
      ...task,
    },
  }) as unknown as GrowthTaskProgressRecord;
const level = { current: { level: 2 } } as Parameters<typeof dailyTasks>[0]['level'];
const namesOf = (tasks: GrowthTaskProgressRecord[]) => tasks.map(({ task }) => task.name);

/**
 * Targets are running totals, while the points are per tier: reaching 10 earns 15 + 20 = 35.
 */
const steps = [
  { tier: 1, target_count: 3, xp_reward: 15 },
  { tier: 2, target_count: 10, xp_reward: 20 },
];

test('lists the daily tasks that the user can do now, in display order', () => {
  const tasks = [
    entry({ name: 'second', sort_order: 2 }),
    entry({ name: 'first', sort_order: 1, min_level: 2 }),
    entry({ name: 'check-in', kind: 'daily_check_in' }),
    entry({ name: 'for later levels', min_level: 3 }),
    entry({ name: 'over', end_at: '2020-01-01T00:00:00Z' }),
    entry({ name: 'still to come', start_at: '2999-01-01T00:00:00Z' }),
    entry({ name: 'off', active: false }),
    entry({ name: 'long', period: 'lifetime' }),
  ];
  // `first` needs level 2 and the user is at level 2, so the minimum is inclusive. The check-in is
  // left out because of its kind, although it is daily and active.
  expect(namesOf(dailyTasks({ tasks, level }))).toEqual(['first', 'second']);
  expect(namesOf(growthTasks({ tasks }).open)).toEqual(['long']);
});

test('adds up the daily caps of the tasks, or the points of all tiers if a task has no cap', () => {
  const tasks = [
    entry({ daily_xp_cap: 25, tiers: steps }, { earned_xp: 15 }),
    entry({ tiers: steps }, { earned_xp: 5 }),
    entry(),
  ];
  // The first task counts its cap of 25 and not its 35 points from tiers, the second has no cap
  // and counts 35, and the last has no tiers and counts its `xp_reward` of 10.
  expect(todayXp({ tasks, level })).toEqual({ earned: 20, cap: 25 + 35 + 10 });
});

// A count of 5 has passed 3, so the next goal is 10. At 10 the last tier remains the answer. The
// cap or a `completed` status makes a task done even with a count of 0, while its next tier is
// still the first.
test.each([
  ['between two tiers', { current_count: 5 }, 10, false],
  ['on the last tier', { current_count: 10 }, 10, true],
  ['at the daily cap', { current_count: 0, capped: true }, 3, true],
  ['completed by the service', { current_count: 0, status: 'completed' }, 3, true],
])(
  'finds the next tier of a task, and whether the task is done: %s',
  (_what, progress, next, isDone) => {
    const task = entry({ tiers: steps }, progress);
    expect(nextTier(task).target_count).toBe(next);
    expect(isTaskDone(task)).toBe(isDone);
  },
);

test('skips tiers that the user has already earned when a streak begins again', () => {
  const streak = { kind: 'streak_active', tiers: steps };
  // A count of 1 alone would point to the tier at 3, but the 15 points earned already cover that
  // tier, so the goal is 10.
  expect(nextTier(entry(streak, { current_count: 1, earned_xp: 15 })).target_count).toBe(10);
});
