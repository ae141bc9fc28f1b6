import type { ProfileGoal } from '#features/profile/goal.ts';

type DatedGoal = Pick<ProfileGoal, 'status' | 'due_at'>;

const soonMs = 24 * 60 * 60 * 1000;
const longestWaitMs = 60_000;

const dueTime = ({ status = 'active', due_at = '' }: DatedGoal) =>
  status === 'active' ? Date.parse(due_at) : NaN;

/**
 * Returns whether an active goal is overdue, due soon or due later. Returns undefined if the goal has no deadline or
 * isn't active.
 */
export function goalDueState(
  goal: DatedGoal,
  now: number,
): 'overdue' | 'soon' | 'scheduled' | undefined {
  const due = dueTime(goal);
  if (Number.isNaN(due)) return undefined;
  if (due <= now) return 'overdue';
  return due - now <= soonMs ? 'soon' : 'scheduled';
}

/**
 * Returns the time until the next goal becomes due or due soon. At most a minute, because timers stop while the device
 * sleeps.
 */
export function msUntilGoalDueChange(goals: readonly DatedGoal[], now: number): number {
  const changes = goals
    .map(dueTime)
    .flatMap((due) => [due - soonMs - now, due - now])
    .filter((wait) => wait > 0);
  return Math.min(longestWaitMs, ...changes);
}

const activityTime = ({ updated_at, created_at }: ProfileGoal) =>
  Date.parse(updated_at ?? created_at ?? '') || 0;

/** Sorts the goals: overdue goals first, then goals that are due soon, then all others. */
export function sortGoalsByDeadline(goals: readonly ProfileGoal[], now: number): ProfileGoal[] {
  const urgency = (goal: ProfileGoal) => {
    const state = goalDueState(goal, now);
    if (state === 'overdue') return 0;
    return state === 'soon' ? 1 : 2;
  };
  return goals.toSorted((one, other) => {
    const rank = urgency(one);
    if (rank !== urgency(other)) return rank - urgency(other);
    const dueFirst = rank < 2 ? dueTime(one) - dueTime(other) : 0;
    if (dueFirst !== 0) return dueFirst;
    const touched = activityTime(one);
    if (touched !== activityTime(other)) return activityTime(other) - touched;
    return touched === 0 ? 0 : one.goal_id.localeCompare(other.goal_id);
  });
}
