import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';
import type { GrowthHome } from '../home.ts';

type Task = GrowthTaskProgressRecord;
type Tier = Task['task']['tiers'][number];

const inOrder = (one: Task, other: Task) => one.task.sort_order - other.task.sort_order;

/** Whether a task has begun and hasn't ended yet. */
export const isTaskInWindow = (
  { start_at, end_at }: Pick<Task['task'], 'start_at' | 'end_at'>,
  now = Date.now(),
): boolean => !(start_at && Date.parse(start_at) > now) && !(end_at && Date.parse(end_at) <= now);

/** Whether the user can do a task now, at their current level. */
export const isTaskOffered = (task: Task['task'], { current }: GrowthHome['level']): boolean =>
  task.active && task.min_level <= current.level && isTaskInWindow(task);

/** Returns the tasks of today. The check-in is left out, because it has its own card. */
export const dailyTasks = ({ tasks, level }: Pick<GrowthHome, 'tasks' | 'level'>): Task[] =>
  tasks
    .filter(
      ({ task }) =>
        task.period === 'daily' && task.kind !== 'daily_check_in' && isTaskOffered(task, level),
    )
    .toSorted(inOrder);

/** Returns the tasks that take longer than a day, except for invitations. */
export function growthTasks({ tasks }: Pick<GrowthHome, 'tasks'>): { open: Task[]; done: Task[] } {
  const all = tasks
    .filter(
      ({ task }) =>
        task.period !== 'daily' &&
        task.kind !== 'referral_qualified' &&
        task.kind !== 'daily_check_in' &&
        task.active,
    )
    .toSorted(inOrder);
  return {
    open: all.filter(({ status }) => status !== 'completed'),
    done: all.filter(({ status }) => status === 'completed'),
  };
}

export function hasGrowthTasks(home: Pick<GrowthHome, 'tasks'>): boolean {
  const { open, done } = growthTasks(home);
  return open.length + done.length > 0;
}

/** Returns the tiers of a task. If a task has none, it is treated as a single tier. */
export const taskTiers = ({ task, target_count }: Task): Tier[] =>
  task.tiers.length > 0 ? task.tiers : [{ tier: 1, target_count, xp_reward: task.xp_reward }];

/** Returns the next tier that the user can reach, or the last tier if all are completed. */
export function nextTier(progress: Task): Tier {
  const tiers = taskTiers(progress);
  // A streak that begins again earns no tier twice, so skip the tiers that the user's points already include.
  let earnedBefore = progress.task.kind === 'streak_active' ? progress.earned_xp : 0;
  const next = tiers.find(({ target_count, xp_reward }) => {
    earnedBefore -= xp_reward;
    return progress.current_count < target_count && earnedBefore < 0;
  });
  return next ?? tiers.at(-1)!;
}

export const isTaskDone = (progress: Task): boolean =>
  progress.capped ||
  progress.status === 'completed' ||
  taskTiers(progress).every(({ target_count }) => target_count <= progress.current_count);

/** Returns how many points the tasks of today have earned, and the highest possible number. */
export function todayXp(home: Pick<GrowthHome, 'tasks' | 'level'>): {
  earned: number;
  cap: number;
} {
  const sum = (numbers: number[]) => numbers.reduce((total, each) => total + each, 0);
  const tasks = dailyTasks(home);
  return {
    earned: sum(tasks.map(({ earned_xp }) => earned_xp)),
    cap: sum(
      tasks.map(
        (progress) =>
          progress.task.daily_xp_cap || sum(taskTiers(progress).map(({ xp_reward }) => xp_reward)),
      ),
    ),
  };
}
