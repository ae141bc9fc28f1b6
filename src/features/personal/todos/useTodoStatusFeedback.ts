import { useCallback } from 'react';
import { changeFailure } from '#features/profile/changeFailure.ts';
import { t } from '#texts/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useUndoToast } from '#ui/toast/useUndoToast.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import type { Todo } from './todo.ts';

/** Marks a todo as done or still to do, and says so. What was marked as done can be taken back. */
export function useTodoStatusFeedback(): (todo: Todo, status: Todo['status']) => Promise<void> {
  const show = useToast();
  const showUndoable = useUndoToast();
  const report = useErrorToast();
  return useCallback(
    async (todo, status) => {
      const isSameSession = sessionGuard();
      const store = usePersonalizationStore.getState;
      const isBusy = () => store().busyTodoIds.includes(todo.todo_id);

      async function change(current: Todo, to: Todo['status']) {
        try {
          const changed = await store().updateTodo(current, { status: to });
          return isSameSession() ? changed : undefined;
        } catch (failure) {
          const message = changeFailure(failure, t('common.saveFailed'));
          if (isSameSession()) report(failure, undefined, { message });
          return undefined;
        }
      }
      const sayPending = ({ title }: Todo) =>
        show(t('todos.pendingFeedback', { title }), 'success');

      if (status === todo.status || isBusy()) return;
      const changed = await change(todo, status);
      if (!changed) return;
      if (status === 'pending') {
        sayPending(changed);
        return;
      }
      const todoNow = () => store().todos[todo.todo_id];
      showUndoable(t('todos.completedFeedback', { title: changed.title }), {
        isLast: () =>
          todoNow()?.etag === changed.etag && todoNow()?.status === 'completed' && !isBusy(),
        outdated: t('todos.undoChanged'),
        async undo() {
          const undone = await change(todoNow()!, todo.status);
          if (undone) sayPending(undone);
        },
      });
    },
    [show, showUndoable, report],
  );
}
