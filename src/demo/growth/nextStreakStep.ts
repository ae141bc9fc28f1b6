import type { GrowthHome } from '#features/growth/home.ts';
import { isTaskOffered, taskTiers } from '#features/growth/tasks/openTasks.ts';

/** Returns how many more days in a row the user must check in for the next reward, and the XP of that reward. */
export function nextStreakStep({
  tasks,
  level,
  streak_days: streak,
}: GrowthHome): { days: number; xp: number } | undefined {
  const steps = tasks.flatMap((progress) => {
    const { task, status, capped, current_count, target_count } = progress;
    const isOpen =
      task.kind === 'streak_active' &&
      status !== 'completed' &&
      status !== 'expired' &&
      !capped &&
      isTaskOffered(task, level);
    if (!isOpen) return [];
    const { condition } = task;
    const target = condition.kind === 'streak' ? condition.target_days : target_count;
    return taskTiers({ ...progress, target_count: target })
      .filter((tier) => tier.target_count > Math.max(current_count, streak) && tier.xp_reward > 0)
      .map((tier) => ({ days: tier.target_count - streak, xp: tier.xp_reward }));
  });
  return steps.toSorted((one, other) => one.days - other.days)[0];
}
