/*
 * Supplies goals and to-dos for two kinds of demo persona: fixed samples for an established one,
 * and entries built from the onboarding answers for a new one. Both kinds of to-do go through the
 * same helper, so they differ only in id and text.
 */
import type { Todo } from '#features/personal/todos/todo.ts';
import type { ProfileGoal } from '#features/profile/goal.ts';
import type { ColdStartPersona } from '../coldStart/persona.ts';

/**
 * The samples cover each kind of goal used here and both an active and a completed state. The
 * one-time goal has no target or unit, so code that computes a ratio must cope with their absence.
 */
export const demoGoals: readonly ProfileGoal[] = [
  {
    goal_id: 'read',
    title: '今年读完 12 本书',
    kind: 'milestone',
    progress_current: 8,
    progress_target: 12,
    progress_unit: '本',
    status: 'active',
  },
  {
    goal_id: 'walk',
    title: '每周去自然里走走',
    kind: 'habit',
    progress_current: 3,
    progress_target: 4,
    progress_unit: '次',
    status: 'active',
  },
  {
    goal_id: 'ship',
    title: '完成一次产品体验复盘',
    kind: 'one_time',
    progress_current: 0,
    status: 'active',
  },
  {
    goal_id: 'write',
    title: '留下 30 条日常记录',
    kind: 'milestone',
    progress_current: 30,
    progress_target: 30,
    progress_unit: '次',
    status: 'completed',
  },
];

/**
 * Leaving out the content keeps the property with the value undefined. Every to-do made here
 * starts as pending.
 */
const todo = (todo_id: string, title: string, content?: string): Todo => ({
  todo_id,
  title,
  content,
  status: 'pending',
  origin: 'user_created',
  etag: 'demo',
});

export const demoTodos: readonly Todo[] = [
  todo('review', '整理上周的体验问题', '先挑出影响最大的三条。'),
  todo('book', '把读完的书带给小北'),
];

/** Returns the goals of a new persona, which have no progress yet. */
export const coldGoals = ({ goalLabels }: ColdStartPersona): ProfileGoal[] =>
  goalLabels.map((title, index) => ({
    goal_id: `cold-${index}`,
    title,
    kind: 'one_time',
    progress_current: 0,
    status: 'active',
  }));

/**
 * The ids come from the position in the list, such as cold-0 for the first, so they stay the same
 * only while the order does. Goals use the same pattern, so an id alone doesn't tell a goal from a
 * to-do.
 */
export const coldTodos = ({ todos }: ColdStartPersona): Todo[] =>
  todos.map((title, index) => todo(`cold-${index}`, title));
