import { useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { EmptyAction } from '../EmptyAction.tsx';
import { MoreToggle } from '../MoreToggle.tsx';
import { SidebarSkeleton } from '../SidebarSkeleton.tsx';
import type { WorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';
import { ArchivedThreads } from './ArchivedThreads.tsx';
import { keepActiveVisible, type ShellThread } from './shellThreads.ts';
import { SidebarThreadRows } from './SidebarThreadRows.tsx';

interface NoThreadsProps {
  model: WorkspaceSidebarModel;
  projectId?: string;
}

/** Shown in a list without threads, while they are loading or if there are none. */
function NoThreads({ model, projectId }: NoThreadsProps) {
  const { t } = useTranslation();
  const nested = projectId !== undefined;
  if (model.threadsLoading) return nested ? null : <SidebarSkeleton />;
  return (
    <EmptyAction nested={nested} onClick={() => model.newThread(projectId)}>
      {t('ui2.shell.sidebar.startThread')}
    </EmptyAction>
  );
}

export const shownAtFirst = 5;

interface ThreadListProps {
  model: WorkspaceSidebarModel;
  /** Undefined for the personal threads. */
  projectId?: string;
  threads: ShellThread[];
  archived: ShellThread[];
}

/** Lists the newest threads of a project, or the personal ones. A button shows the rest. */
export function SidebarThreadList({ model, projectId, threads, archived }: ThreadListProps) {
  const list = useRef<HTMLUListElement>(null);
  useFocusBesideRemoved(list);
  const [all, showAll] = useState(false);
  const nested = projectId !== undefined;
  const rows = { nested, actions: model.threadActions };
  const shown = all ? threads : keepActiveVisible(threads, shownAtFirst, ({ active }) => active);
  const hasFailed = model.threadsFailed && !nested;
  const isEmpty = threads.length === 0 && !hasFailed && !(nested && archived.length > 0);
  return (
    <ul ref={list}>
      {isEmpty && (
        <li>
          <NoThreads model={model} projectId={projectId} />
        </li>
      )}
      <SidebarThreadRows threads={shown} {...rows} />
      {threads.length > shownAtFirst && (
        <li>
          <MoreToggle all={all} nested={nested} onChange={showAll} />
        </li>
      )}
      <ArchivedThreads threads={archived} {...rows} />
      {/* Even after an error, the list may contain the open thread, because this thread is loaded separately. */}
      {hasFailed && (
        <li>
          <LoadFailedView
            variant="inline"
            cause={model.threadsError}
            onRetry={model.reloadThreads}
          />
        </li>
      )}
    </ul>
  );
}
