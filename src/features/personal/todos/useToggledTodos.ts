import { useRef, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { unique } from '#transport/calls/pagedList.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import type { Todo } from './todo.ts';
import { compareTodos } from './todoOrder.ts';
import { useTodoStatusFeedback } from './useTodoStatusFeedback.ts';

/** A user who completes several todos in a row rarely needs longer for the next one. */
const pauseMs = 1500;
const pending = { status: 'pending' } as const;

/**
 * Returns the pending todos with the given ids, and a function that changes their status. Completed todos keep their
 * place until the user pauses. Otherwise, the rows below would move up while the user aims at the next todo.
 */
export function useToggledTodos(pendingIds: readonly string[]) {
  const changeStatus = useTodoStatusFeedback();
  const todos = usePersonalizationStore((store) => store.todos);
  const [toggledIds, setToggledIds] = useState<readonly string[]>([]);
  /** The number of changes that are being saved, or whose todo was completed less than `pauseMs` ago. */
  const recentChanges = useRef(0);

  async function toggle(todo: Todo, status: Todo['status']): Promise<void> {
    const id = todo.todo_id;
    recentChanges.current += 1;
    setToggledIds((ids) => [...ids, id]);
    await changeStatus(todo, status);
    const isDone = usePersonalizationStore.getState().todos[id]?.status === 'completed';
    if (isDone) await abortableDelay(pauseMs);
    else setToggledIds((ids) => ids.filter((each) => each !== id));
    recentChanges.current -= 1;
    if (recentChanges.current === 0) setToggledIds([]);
  }

  const items = unique([...pendingIds, ...toggledIds])
    .flatMap((id) => todos[id] ?? [])
    // Sort completed todos as if they were pending.
    .sort((one, other) => compareTodos({ ...one, ...pending }, { ...other, ...pending }));
  return { items, toggledIds, toggle };
}
