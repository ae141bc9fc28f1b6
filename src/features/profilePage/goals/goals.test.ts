/*
 * Checks the progress and deadline functions of the goals against one fixed time, so that the
 * results don't depend on the machine's clock. Each case starts from a minimal goal and changes
 * the fields that matter to it.
 */
import { expect, test } from 'vitest';
import type { ProfileGoal } from '#features/profile/goal.ts';
import { goalDueState, msUntilGoalDueChange, sortGoalsByDeadline } from './goalDue.ts';
import { goalProgress, overallProgress } from './goalProgress.ts';

const now = Date.parse('2026-03-05T12:00:00Z');
const inHours = (hours: number) => new Date(now + hours * 3_600_000).toISOString();
/**
 * Leaves out the status, which the deadline functions then treat as active.
 */
const goal = (change: Partial<ProfileGoal>): ProfileGoal => ({
  goal_id: 'goal',
  title: '',
  kind: 'milestone',
  progress_current: 0,
  ...change,
});

test.each<[Partial<ProfileGoal>, number]>([
  [{ status: 'completed' }, 1],
  [{ progress_current: 3 }, 0],
  [{ progress_current: 8, progress_target: 12 }, 2 / 3],
  [{ progress_current: 20, progress_target: 12 }, 1],
])('a goal %j has a progress of %f', (change, progress) => {
  expect(goalProgress(goal(change))).toBeCloseTo(progress);
});

test('returns the average progress of all goals', () => {
  const half = goal({ progress_current: 1, progress_target: 2 });
  // The three goals give 1, 0.5 and 0, and 1.5 / 3 is 50%. The empty list must give 0 rather than
  // divide by zero.
  expect(overallProgress([goal({ status: 'completed' }), half, goal({})])).toBe(50);
  expect(overallProgress([])).toBe(0);
});

// A goal due exactly now already counts as overdue. The limit for "soon" is 24 hours, so 23 and 25
// hours lie on either side of it.
test.each<[Partial<ProfileGoal>, string | undefined]>([
  [{ due_at: inHours(0) }, 'overdue'],
  [{ due_at: inHours(23) }, 'soon'],
  [{ due_at: inHours(25) }, 'scheduled'],
  [{ due_at: inHours(1), status: 'paused' }, undefined],
  [{ due_at: 'some day' }, undefined],
  [{}, undefined],
])('a goal %j has the due state %s', (change, state) => {
  expect(goalDueState(goal(change), now)).toBe(state);
});

test('checks at least once a minute whether a goal is due', () => {
  // The next change is an hour away, when the goal becomes due soon, so the limit of a minute
  // applies.
  expect(msUntilGoalDueChange([goal({ due_at: inHours(25) })], now)).toBe(60_000);
  expect(msUntilGoalDueChange([goal({ due_at: new Date(now + 30_000).toISOString() })], now)).toBe(
    30_000,
  );
});

// The goal due in 40 hours isn't urgent yet, so its creation time places it after "a" and "b",
// whose equal times leave the order to their ids.
test('sorts urgent goals by their deadline, and the others by their last change', () => {
  const goals = [
    goal({ goal_id: 'unknown' }),
    goal({ goal_id: 'b', updated_at: inHours(-1) }),
    goal({ goal_id: 'a', updated_at: inHours(-1) }),
    goal({ goal_id: 'later', due_at: inHours(40), created_at: inHours(-2) }),
    goal({ goal_id: 'soon', due_at: inHours(3) }),
    goal({ goal_id: 'overdue', due_at: inHours(-1) }),
    goal({ goal_id: 'long overdue', due_at: inHours(-5) }),
  ];
  expect(sortGoalsByDeadline(goals, now).map(({ goal_id }) => goal_id)).toEqual([
    'long overdue',
    'overdue',
    'soon',
    'a',
    'b',
    'later',
    'unknown',
  ]);
});
