import { useEffect, useId } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { ListChecksIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import { TodoList } from './TodoList.tsx';
import { useTodos } from './useTodos.ts';
import { useToggledTodos } from './useToggledTodos.ts';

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
  const { busyTodoIds, loadMoreTodos } = usePersonalizationStore();
  const { ids, loading, loaded, error, hasMore, reload } = useTodos('pending');
  const { items: listedTodos, toggledIds, toggle } = useToggledTodos(ids);
  const rows = listedTodos.slice(0, limit);

  // Turns false while a page loads and true again if rows are still missing, which makes the
  // effect load the next page. The check for an error ends this cycle; without it, a failing
  // request would be repeated again and again.
  const lacksRows = rows.length < limit && hasMore && !loading && error === undefined;
  useEffect(() => {
    if (lacksRows) void loadMoreTodos(pending);
  }, [lacksRows, loadMoreTodos]);

  // Has to come after the hooks, which must run in each render. Without `emptyText` the card is
  // also hidden while loading and after an error, but the effect still runs, so the card appears
  // once there are rows.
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
