import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';
import type { GrowthHome } from '../home.ts';

type Task = GrowthTaskProgressRecord;
type Tier = Task['task']['tiers'][number];

const inOrder = (one: Task, other: Task) => one.task.sort_order - other.task.sort_order;

/** Whether a task can be done now: it has begun, and its end is still ahead. */
export const isTaskInWindow = (
  { start_at, end_at }: Pick<Task['task'], 'start_at' | 'end_at'>,
  now = Date.now(),
): boolean => !(start_at && Date.parse(start_at) > now) && !(end_at && Date.parse(end_at) <= now);

/** Whether a task is there for somebody of that level, and can be done now. */
export const isTaskOffered = (task: Task['task'], { current }: GrowthHome['level']): boolean =>
  task.active && task.min_level <= current.level && isTaskInWindow(task);

/** What can be done today, without the check-in, which has a place of its own. */
export const dailyTasks = ({ tasks, level }: Pick<GrowthHome, 'tasks' | 'level'>): Task[] =>
  tasks
    .filter(
      ({ task }) =>
        task.period === 'daily' && task.kind !== 'daily_check_in' && isTaskOffered(task, level),
    )
    .toSorted(inOrder);

/** What takes longer than a day. */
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

/** The steps of a task. One without steps is a single one. */
export const taskTiers = ({ task, target_count }: Task): Tier[] =>
  task.tiers.length > 0 ? task.tiers : [{ tier: 1, target_count, xp_reward: task.xp_reward }];

/** The step that comes next; the last one when all are done. A streak that begins anew earns no step twice. */
export function nextTier(progress: Task): Tier {
  const tiers = taskTiers(progress);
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

/** What the tasks of today have given, and what they can give at the most. */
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
