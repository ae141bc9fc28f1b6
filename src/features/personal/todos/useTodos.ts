import { useEffect } from 'react';
import { emptyView } from '#transport/calls/pagedList.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import { todoViewKey } from '../store/todoActions.ts';
import type { Todo } from './todo.ts';
import { compareTodos } from './todoOrder.ts';

/**
 * Returns the user's todos with the given status. Reloads them while they are shown, to find changes by other devices.
 */
export function useTodos(status: Todo['status']) {
  const { todos, todoViews, loadTodos, loadMoreTodos, refreshTodos } = usePersonalizationStore();
  // There may be no view for this status yet, so an empty one stands in.
  const view = todoViews[todoViewKey({ status })] ?? emptyView;
  useEffect(() => {
    void refreshTodos({ status });
    void loadTodos({ status });
  }, [refreshTodos, loadTodos, status]);
  useRevalidation(() => refreshTodos({ status }), { eachMinute: true });
  return {
    ...view,
    items: view.ids.flatMap((id) => todos[id] ?? []).toSorted(compareTodos),
    hasMore: view.nextPageToken !== '',
    loadMore: () => loadMoreTodos({ status }),
    reload: () => loadTodos({ status }, { reset: true }),
  };
}
