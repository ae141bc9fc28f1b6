import { useCallback } from 'react';
import { changeFailure } from '#features/profile/changeFailure.ts';
import { t } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useUndoToast } from '#ui/toast/useUndoToast.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import type { Todo } from './todo.ts';

/**
 * Returns a function that changes the status of a todo and shows the result in a toast. The toast of a completed todo
 * has a button to undo the change.
 */
export function useTodoStatusFeedback(): (todo: Todo, status: Todo['status']) => Promise<void> {
  const show = useToast();
  const showUndoable = useUndoToast();
  const report = useErrorToast();
  return useCallback(
    async (todo, status) => {
      const store = usePersonalizationStore.getState;
      /** Returns the current version of the todo. Undefined if the todo was deleted or is being changed. */
      const current = () =>
        store().busyTodoIds.includes(todo.todo_id) ? undefined : store().todos[todo.todo_id];

      async function change(to: Todo['status']) {
        try {
          return await store().updateTodo(todo, { status: to });
        } catch (failure) {
          report(failure, { message: changeFailure(failure, t('common.saveFailed')) });
          return undefined;
        }
      }
      const showPendingToast = ({ title }: Todo) =>
        show(t('todos.pendingFeedback', { title }), 'success');

      if (status === todo.status || store().busyTodoIds.includes(todo.todo_id)) return;
      const changed = await change(status);
      if (!changed) return;
      if (status === 'pending') {
        showPendingToast(changed);
        return;
      }
      showUndoable(t('todos.completedFeedback', { title: changed.title }), {
        current,
        outdated: t('todos.undoChanged'),
        async undo() {
          const undone = await change(todo.status);
          if (undone) showPendingToast(undone);
        },
      });
    },
    [show, showUndoable, report],
  );
}
