/*
 * Shows the threads of one project, or the personal ones, and lets the user open or delete them.
 * The rows come straight from the chat store, while `useThreadChoice` carries out what the user
 * picks. Loading, failure and emptiness are told apart, so that an empty list isn't announced
 * before the threads have loaded. Threads that belong to routines get a badge.
 */
import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { formatRelativeTime } from '#i18n/formatRelativeTime.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { useTimelyText } from '#ui/environment/useTimelyText.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { MessagesSquareIcon, PlusIcon } from '#ui/icons/icons.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { routineThreadIds, useAssistantStore } from '../../settings/assistantStore.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatPlace } from '../place.ts';
import { deletionQuestion } from '../threads/deletionQuestion.ts';
import type { ChatThread } from '../threads/thread.ts';
import { threadsOfProject, threadTitle, visibleThreads } from '../threads/threadLists.ts';
import { useThreadChoice } from './useThreadChoice.ts';

interface ThreadListProps {
  place: ChatPlace;
  /** Set when the list is shown beside the chat. Then the list has a button for a new thread. */
  beside?: boolean;
  /**
   * Called after a click on a thread, but not after a deletion or the start of a new thread.
   */
  onChosen?: () => void;
}

/** Lists the threads of a project, or the personal threads. */
export function ThreadList({ place, beside = false, onChosen }: ThreadListProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [confirm, confirmDialog] = useConfirm();
  // One deletion at a time covers the question and the request. Meanwhile `deleting` disables the
  // delete buttons of all rows.
  const [deleting, run] = useOneAtATime();
  const choice = useThreadChoice(place);
  // `useShallow` compares the threads one by one. If the selector builds a new array with the same
  // threads in the same order, the list doesn't render again.
  const threads = useChatStore(
    useShallow((state) => threadsOfProject(visibleThreads(state), place.projectId)),
  );
  const activeKey = useChatStore((state) => state.activeKey);
  // Without this flag, the hint about an empty list would flash up before the first load has
  // finished.
  const ready = useChatStore((state) => state.threadsReady);
  const loadError = useChatStore((state) => state.threadsError);
  // Read without a subscription, because the list needs just the function and not its changes.
  const { loadThreads } = useChatStore.getState();
  const routines = useAssistantStore((assistant) => assistant.routines);
  // The set is built again when the routines change, not on each render, and makes the lookup in
  // each row cheap.
  const ofRoutines = useMemo(() => routineThreadIds(routines), [routines]);

  // Asks first and deletes afterwards. A failed deletion ends in a toast and goes no further, so
  // callers can ignore the promise.
  const remove = (thread: ChatThread) =>
    run(async () => {
      // If the user declines, this returns before anything has been deleted, and `run` lets the
      // next deletion start.
      if (!(await confirm(deletionQuestion(threadTitle(thread), t)))) return;
      await choice.remove(thread.key).catch(() => show(t('common.deleteFailed'), 'error'));
    });

  // Threads that are already in the store stay listed below the error, since a failure hides just
  // the empty state.
  const failed = loadError !== undefined;
  return (
    <div className="flex min-h-0 min-w-0 flex-1 flex-col gap-2">
      {beside && (
        <Button variant="outline" className="w-full border-dashed" onClick={choice.begin}>
          <PlusIcon size={16} />
          {t('chat.newSession')}
        </Button>
      )}
      <div className="grid min-h-0 grid-cols-1 content-start gap-0.5 overflow-y-auto overscroll-contain">
        {failed && <LoadFailedView variant="inline" cause={loadError} onRetry={loadThreads} />}
        {ready && !failed && threads.length === 0 && (
          <EmptyState
            compact
            icon={MessagesSquareIcon}
            title={t('chat.sessionsEmpty')}
            hint={t('chat.sessionsEmptyHint')}
          />
        )}
        {threads.map((thread) => (
          <div key={thread.key} className="group/row relative">
            <button
              type="button"
              aria-current={thread.key === activeKey || undefined}
              className="vl-chat-thread"
              onClick={() => {
                // Switches the thread before telling the owner, which may then close the sheet
                // that contains this list.
                choice.show(thread.key);
                onChosen?.();
              }}
            >
              <span className="flex items-center gap-2">
                <span className="truncate">{threadTitle(thread)}</span>
                {ofRoutines.has(thread.threadId ?? '') && (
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
              className="absolute top-1/2 right-1 -translate-y-1/2 pointer-fine:not-group-hover/row:not-group-focus-within/row:opacity-0"
              onClick={() => void remove(thread)}
            />
          </div>
        ))}
      </div>
      {confirmDialog}
    </div>
  );
}

/**
 * A component of its own, because each row needs the hook and hooks must not be called inside the
 * loop over the threads.
 */
function Age({ time }: { time: ChatThread['updatedAt'] }) {
  const age = useTimelyText(() => formatRelativeTime(time));
  return <span className="text-xs font-normal text-faint">{age}</span>;
}
