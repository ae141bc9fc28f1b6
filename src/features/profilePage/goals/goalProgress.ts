import { clamp } from '#base/clamp.ts';
import type { ProfileGoal } from '#features/profile/goal.ts';

/** Returns the progress of a goal, from 0 to 1. */
export function goalProgress({ status, progress_current, progress_target }: ProfileGoal): number {
  if (status === 'completed') return 1;
  if (!progress_target || progress_target < 0) return 0;
  return clamp(progress_current / progress_target, 0, 1);
}

/** Returns the average progress of all goals, in percent. */
export function overallProgress(goals: readonly ProfileGoal[]): number {
  const sum = goals.reduce((total, goal) => total + goalProgress(goal), 0);
  return goals.length > 0 ? Math.round((sum / goals.length) * 100) : 0;
}
