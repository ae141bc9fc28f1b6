/*
 * Renders the threads as rows for switching and deleting, with an optional button for a new thread
 * and views for a failed load and an empty list. The parent owns the threads and the active key,
 * and hears of each choice through callbacks. A deletion first asks the user, then calls the
 * parent, and shows a toast if that fails.
 */
import { formatRelativeTime } from '#i18n/formatRelativeTime.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useTimelyText } from '#ui/environment/useTimelyText.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { MessagesSquareIcon, PlusIcon } from '#ui/icons/icons.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { threadTitle } from './threadLists.ts';
import type { ChatThread } from './thread.ts';

interface ThreadRowsProps {
  /**
   * Shown in the given order; nothing here sorts them.
   */
  threads: ChatThread[];
  activeKey: string;
  /** Without it there is no button for a new thread. */
  onNew?: () => void;
  onSwitch: (key: string) => void;
  /**
   * Must reject on failure, because only a rejection brings up the toast. The row goes away when
   * the parent passes a list without the thread.
   */
  onDelete: (key: string) => Promise<void>;
  /** The service has been asked for them. */
  ready: boolean;
  /** Why it could not be loaded. */
  loadError?: unknown;
  onRetry: () => unknown;
  /** Threads that receive the results of routines. */
  routineThreadIds: Set<string>;
}

/**
 * A component of its own, because each row needs the hook, and hooks can't be called in a loop
 * whose length changes.
 */
function Age({ time }: { time: ChatThread['updatedAt'] }) {
  const age = useTimelyText(() => formatRelativeTime(time));
  return <span className="text-xs font-normal text-faint">{age}</span>;
}

/** The threads with the assistant. */
export function ThreadRows({
  threads,
  activeKey,
  onNew,
  onSwitch,
  onDelete,
  ready,
  loadError,
  onRetry,
  routineThreadIds,
}: ThreadRowsProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [confirm, confirmDialog] = useConfirm();
  // Shared by all rows: while `deleting` is set, the delete button of every row is disabled.
  const [deleting, run] = useOneAtATime();

  const remove = (thread: ChatThread) =>
    run(async () => {
      // The question is asked inside `run`, so waiting for the user's answer is already part of
      // the running deletion.
      const confirmed = await confirm({
        title: t('ui2.threadView.header.deleteTitleNamed', { title: threadTitle(thread) }),
        description: t('ui2.threadView.header.deleteDescription'),
        confirmLabel: t('common.delete'),
        danger: true,
      });
      if (!confirmed) return;
      // The rejection is handled here, so the task given to `run` still ends normally after a
      // failed deletion.
      await onDelete(thread.key).catch(() => show(t('common.deleteFailed'), 'error'));
    });

  // Compares with undefined, so that a failure with a falsy value such as null counts, too.
  const failed = loadError !== undefined;
  // After a failed load, the threads that are there stay listed below the error. The empty state
  // waits for `ready`, so the list doesn't claim to be empty before the service has been asked.
  return (
    <div className="flex min-h-0 min-w-0 flex-1 flex-col gap-2">
      {onNew && (
        <Button variant="outline" className="w-full border-dashed" onClick={onNew}>
          <PlusIcon size={16} />
          {t('chat.newSession')}
        </Button>
      )}
      <div className="grid min-h-0 grid-cols-1 content-start gap-0.5 overflow-y-auto overscroll-contain">
        {failed && <LoadFailedView variant="inline" cause={loadError} onRetry={onRetry} />}
        {ready && !failed && threads.length === 0 && (
          <EmptyState
            compact
            icon={MessagesSquareIcon}
            title={t('chat.sessionsEmpty')}
            hint={t('chat.sessionsEmptyHint')}
          />
        )}
        {threads.map((thread) => {
          const active = thread.key === activeKey;
          // Routines refer to a thread by its `threadId`, which may be absent, while switching,
          // deleting and the active row go by `key`. The two can't be swapped.
          const isRoutine = routineThreadIds.has(thread.threadId ?? '');
          return (
            <div key={thread.key} className="group/row relative">
              <button
                type="button"
                aria-current={active || undefined}
                className="vl-chat-thread"
                onClick={() => onSwitch(thread.key)}
              >
                <span className="flex items-center gap-2">
                  <span className="truncate">{threadTitle(thread)}</span>
                  {isRoutine && (
                    <span className="shrink-0 rounded-full bg-accent-soft px-1.5 text-xs text-accent-dark">
                      {t('assistant.sessionBadge')}
                    </span>
                  )}
                </span>
                <Age time={thread.updatedAt} />
              </button>
              <DeleteIconButton
                label={t('chat.deleteSession')}
                disabled={deleting}
                className="absolute top-1/2 right-1 -translate-y-1/2 md:not-group-hover/row:not-group-focus-within/row:opacity-0"
                onClick={() => void remove(thread)}
              />
            </div>
          );
        })}
      </div>
      {confirmDialog}
    </div>
  );
}
