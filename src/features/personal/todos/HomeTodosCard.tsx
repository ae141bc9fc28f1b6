import { useEffect, useId, useState } from 'react';
import { Link } from 'react-router';
import { abortableDelay } from '#base/abortable.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { ListChecksIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { unique } from '#transport/calls/pagedList.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import type { Todo } from './todo.ts';
import { TodoList } from './TodoList.tsx';
import { compareTodos } from './todoOrder.ts';
import { useTodos } from './useTodos.ts';
import { useTodoStatusFeedback } from './useTodoStatusFeedback.ts';

/** How long a completed todo stays visible. */
const completedVisibleMs = 650;
const pending = { status: 'pending' } as const;

interface HomeTodosCardProps {
  limit?: number;
  title?: string;
  /** Shown when there are no todos. Without this text, the card is hidden instead. */
  emptyText?: string;
}

/** Lists the user's next todos. */
export function HomeTodosCard({ limit = 3, title, emptyText }: HomeTodosCardProps) {
  const { t } = useTranslation();
  const headingId = useId();
  const { todos, busyTodoIds, loadMoreTodos } = usePersonalizationStore();
  const { ids, loading, loaded, error, hasMore, reload } = useTodos('pending');
  const { toggledIds, toggle } = useToggledTodos();
  const listedTodos = unique([...ids, ...toggledIds])
    .flatMap((id) => todos[id] ?? [])
    // Sort completed todos as if they were pending, so that a todo doesn't move when the user completes it.
    .sort((one, other) => compareTodos({ ...one, ...pending }, { ...other, ...pending }));
  const rows = listedTodos.slice(0, limit);

  const lacksRows = rows.length < limit && hasMore && !loading && error === undefined;
  useEffect(() => {
    if (lacksRows) void loadMoreTodos(pending);
  }, [lacksRows, loadMoreTodos]);

  if (rows.length === 0 && emptyText === undefined) return null;
  return (
    <PageSection
      labelledBy={headingId}
      className="motion-safe:animate-[vl-fade_200ms_ease-out]"
      title={
        <span className="flex items-center gap-2">
          <ListChecksIcon size={16} aria-hidden className="text-muted" />
          {title ?? t('profile.todosTitle')}
        </span>
      }
      meta={rows.length > 0 && `${listedTodos.length}${hasMore ? '+' : ''}`}
      action={
        <Button asChild variant="link" size="sm">
          <Link to={`${appRoutes.profile}?tab=actions`}>{t('common.viewAll')}</Link>
        </Button>
      }
    >
      {error !== undefined && <ErrorNotice message={errorMessage(error)} onRetry={reload} />}
      {rows.length > 0 ? (
        <TodoList
          compact
          items={rows}
          busyIds={busyTodoIds}
          disabledIds={toggledIds}
          onStatus={(todo, status) => void toggle(todo, status)}
        />
      ) : (
        error === undefined &&
        (loaded ? (
          <p className="text-sm text-muted">{emptyText}</p>
        ) : (
          <Skeleton variant="rows" rows={3} />
        ))
      )}
    </PageSection>
  );
}

/** Changes the status of todos, and keeps a completed todo visible for a short time. */
function useToggledTodos() {
  const changeStatus = useTodoStatusFeedback();
  const [toggledIds, setToggledIds] = useState<string[]>([]);
  async function toggle(todo: Todo, status: Todo['status']): Promise<void> {
    const id = todo.todo_id;
    setToggledIds((ids) => [...ids, id]);
    await changeStatus(todo, status);
    const isDone = usePersonalizationStore.getState().todos[id]?.status === 'completed';
    if (isDone) await abortableDelay(completedVisibleMs);
    setToggledIds((ids) => ids.filter((each) => each !== id));
  }
  return { toggledIds, toggle };
}
