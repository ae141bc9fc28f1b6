import type { Todo } from './todo.ts';

const inOrder = (one: string, other: string): number => Number(one > other) - Number(one < other);

/**
 * Compares two todos for sorting. Pending todos come first, ordered by due date. Completed todos follow, the latest
 * first.
 */
export function compareTodos(one?: Todo, other?: Todo): number {
  if (!one || !other) return Number(!one) - Number(!other);
  const isDone = one.status === 'completed';
  if (isDone !== (other.status === 'completed')) return isDone ? 1 : -1;
  const byTime = isDone
    ? inOrder(other.completed_at ?? '', one.completed_at ?? '')
    : // "~" sorts after every date.
      inOrder(one.due_at ?? '~', other.due_at ?? '~');
  return byTime || inOrder(one.todo_id, other.todo_id);
}
