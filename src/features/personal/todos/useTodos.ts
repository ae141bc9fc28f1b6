import { useEffect } from 'react';
import { emptyView } from '#transport/calls/pagedList.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import { todoViewKey } from '../store/todoActions.ts';
import type { Todo } from './todo.ts';
import { compareTodos } from './todoOrder.ts';

/** The user's todos with one status. Whatever others change of them is found as long as they are shown. */
export function useTodos(status: Todo['status']) {
  const { todos, todoViews, loadTodos, loadMoreTodos, refreshTodos } = usePersonalizationStore();
  const view = todoViews[todoViewKey({ status })] ?? emptyView;
  useEffect(() => {
    void refreshTodos({ status });
    void loadTodos({ status });
  }, [refreshTodos, loadTodos, status]);
  useRevalidation(() => refreshTodos({ status }), { always: true });
  return {
    ...view,
    items: view.ids.flatMap((id) => todos[id] ?? []).toSorted(compareTodos),
    hasMore: view.nextPageToken !== '',
    loadMore: () => loadMoreTodos({ status }),
    reload: () => loadTodos({ status }, { reset: true }),
  };
}
