import type { ComponentProps } from 'react';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import type { Todo } from '#features/personal/todos/todo.ts';
import { TodoList } from '#features/personal/todos/TodoList.tsx';
import { useTodos } from '#features/personal/todos/useTodos.ts';
import { useTodoStatusFeedback } from '#features/personal/todos/useTodoStatusFeedback.ts';
import { useToggledTodos } from '#features/personal/todos/useToggledTodos.ts';
import { changeFailure } from '#features/profile/changeFailure.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { ListTodoIcon, PlusIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useEdited } from '#ui/saving/useEdited.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { CompletedItemsDisclosure } from './CompletedItemsDisclosure.tsx';
import { TodoEditorSheet } from './TodoEditorSheet.tsx';

interface TodosSectionProps {
  showsCompleted: boolean;
  onShowCompleted: (shown: boolean) => void;
}

export function TodosSection({ showsCompleted, onShowCompleted }: TodosSectionProps) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const pending = useTodos('pending');
  const { items, toggledIds, toggle } = useToggledTodos(pending.ids);
  const completed = useTodos('completed');
  const { busyTodoIds, deleteTodo } = usePersonalizationStore();
  const changeStatus = useTodoStatusFeedback();
  const { opening, edited, edit, close } = useEdited<{ todo?: Todo }>();

  // The failure is caught here and turned into a toast, so the row handler can discard the promise
  // without leaving a failed deletion unhandled.
  const remove = (todo: Todo) =>
    deleteTodo(todo).catch((failure: unknown) => {
      const message = changeFailure(failure, t('common.deleteFailed'));
      report(failure, { message });
    });
  // `rows` carries what differs between the two lists: the items, the disabled ids and the
  // reaction to a new status. Paging comes from the view in the first argument, so each button
  // loads more of its own status.
  const list = (
    { hasMore, loading, loadMore }: ReturnType<typeof useTodos>,
    rows: Pick<ComponentProps<typeof TodoList>, 'items' | 'disabledIds' | 'onStatus'>,
  ) => (
    <>
      <TodoList
        {...rows}
        compact
        busyIds={busyTodoIds}
        onEdit={(todo) => edit({ todo })}
        onDelete={(todo) => void remove(todo)}
      />
      {hasMore && (
        <Button variant="secondary" loading={loading} onClick={() => void loadMore()}>
          {t('common.loadMore')}
        </Button>
      )}
    </>
  );
  const isEmpty =
    pending.loaded && completed.loaded && pending.ids.length + completed.ids.length === 0;

  return (
    <PageSection
      title={t('todos.title')}
      meta={
        pending.loaded &&
        t('profile.todosActiveCount', {
          total: `${pending.ids.length}${pending.hasMore ? '+' : ''}`,
        })
      }
      action={
        <Button variant="secondary" size="sm" onClick={() => edit({})}>
          <PlusIcon size={15} />
          {t('todos.new')}
        </Button>
      }
    >
      <LoadedView
        variant="inline"
        loaded={{
          value: pending.loaded || undefined,
          error: pending.error ?? completed.error,
          // The error shown may come from either view, so both are read again.
          reload: async () => void (await Promise.all([pending.reload(), completed.reload()])),
        }}
        placeholder={<Skeleton variant="rows" rows={3} />}
      >
        {() => (
          <>
            {isEmpty && <EmptyState compact icon={ListTodoIcon} title={t('profile.todosEmpty')} />}
            {list(pending, {
              items,
              disabledIds: toggledIds,
              onStatus: (todo, status) => void toggle(todo, status),
            })}
          </>
        )}
      </LoadedView>
      <CompletedItemsDisclosure
        count={completed.ids.length}
        hasMore={completed.hasMore}
        expanded={showsCompleted}
        onToggle={() => onShowCompleted(!showsCompleted)}
      >
        {list(completed, {
          items: completed.items.filter(({ todo_id }) => !toggledIds.includes(todo_id)),
          onStatus: (todo, status) => void changeStatus(todo, status),
        })}
      </CompletedItemsDisclosure>
      <TodoEditorSheet
        key={opening}
        todo={edited?.todo}
        open={edited !== undefined}
        onClose={close}
      />
    </PageSection>
  );
}
