import { useEffect } from 'react';
import { useKeptFresh } from '#ui/environment/keepFresh.ts';
import { emptyView } from '#transport/calls/listView.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { todoViewKey } from '#features/personal/store/todoActions.ts';
import type { Todo } from '#features/personal/todos/todo.ts';
import { compareTodos } from '#features/personal/todos/todoOrder.ts';

const todosAtOnce = 20;

/**
 * Reads the store through `getState`, so it also works outside a component.
 */
const reload = (status: Todo['status']) =>
  usePersonalizationStore.getState().loadTodos({ status }, { limit: todosAtOnce, reset: true });

/** Reads the user's todos anew. */
export const reloadTodos = async (): Promise<void> =>
  void (await Promise.all([reload('pending'), reload('completed')]));

/** The user's todos with one status. */
export function useTodos(status: Todo['status']) {
  const { todos, todoViews, loadTodos, loadMoreTodos, refreshTodos } = usePersonalizationStore();
  const view = todoViews[todoViewKey({ status })] ?? emptyView;
  useEffect(() => {
    void refreshTodos();
    void loadTodos({ status }, { limit: todosAtOnce });
  }, [refreshTodos, loadTodos, status]);
  useKeptFresh(refreshTodos, { always: true });
  return {
    ...view,
    items: view.ids.flatMap((id) => todos[id] ?? []).toSorted(compareTodos),
    hasMore: view.nextPageToken !== '',
    loadMore: () => loadMoreTodos({ status }, todosAtOnce),
  };
}
