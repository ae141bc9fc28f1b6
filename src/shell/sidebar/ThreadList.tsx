/*
 * Renders a list of threads that starts short and can be extended, followed by the archived ones.
 * The parent supplies threads and actions, and only the choice between short and full is kept
 * here.
 */
import { useState } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { ArchivedThreads } from './ArchivedThreads.tsx';
import { EmptyAction } from './EmptyAction.tsx';
import { MoreToggle } from './MoreToggle.tsx';
import { keepActiveVisible, type ShellThread, type ThreadRowActions } from './shellThreads.ts';
import { ThreadItem } from './ThreadItem.tsx';

/**
 * Also the threshold for the toggle: with 5 threads there is none, with 6 it appears.
 */
export const shownAtFirst = 5;

interface ThreadListProps {
  threads: ShellThread[];
  archived: ShellThread[];
  actions: ThreadRowActions;
  nested?: boolean;
  /** Offered while the list is empty. */
  onStart?: () => void;
}

/** The newest threads of a project, or the personal ones, and the way to the rest. */
export function ThreadList({ threads, archived, actions, nested, onStart }: ThreadListProps) {
  const { t } = useTranslation();
  // Local state, so the list is short again after it has been unmounted.
  const [all, showAll] = useState(false);
  // The active thread is pointed out to `keepActiveVisible`, because a plain cut after five could
  // hide the thread the user is reading.
  const shown = all ? threads : keepActiveVisible(threads, shownAtFirst, ({ active }) => active);
  return (
    <ul className={cn('flex flex-col gap-px')}>
      {onStart && (
        <li>
          <EmptyAction nested={nested} onClick={onStart}>
            {t('ui2.shell.sidebar.startThread')}
          </EmptyAction>
        </li>
      )}
      {shown.map((thread) => (
        <ThreadItem key={thread.key} thread={thread} actions={actions} nested={nested} />
      ))}
      {threads.length > shownAtFirst && (
        <li>
          <MoreToggle all={all} nested={nested} onChange={showAll} />
        </li>
      )}
      <ArchivedThreads threads={archived} actions={actions} nested={nested} />
    </ul>
  );
}
