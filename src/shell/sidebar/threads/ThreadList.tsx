/*
 * Lays out the threads of a project or the personal ones: a placeholder if there are none, the
 * first rows, a toggle for the rest and the archived threads. The projectId decides whether the
 * rows are nested, and the rows and the archived list share the same actions from the model.
 */
import { useRef, useState } from 'react';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { ArchivedThreads } from './ArchivedThreads.tsx';
import { MoreToggle } from '../MoreToggle.tsx';
import { NoThreads } from './NoThreads.tsx';
import { keepActiveVisible, type ShellThread } from './shellThreads.ts';
import { ThreadRows } from './ThreadRows.tsx';
import type { WorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';

export const shownAtFirst = 5;

interface ThreadListProps {
  model: WorkspaceSidebarModel;
  /** Absent for the personal threads. */
  projectId?: string;
  threads: ShellThread[];
  archived: ShellThread[];
}

/** The newest threads of a project, or the personal ones, and the way to the rest. */
export function ThreadList({ model, projectId, threads, archived }: ThreadListProps) {
  const list = useRef<HTMLUListElement>(null);
  useFocusBesideRemoved(list);
  const [all, showAll] = useState(false);
  const nested = projectId !== undefined;
  const rows = { nested, actions: model.threadActions };
  // With eight threads and the active one at index 7, this gives the rows 0 to 4 and then 7, six
  // in all.
  const shown = all ? threads : keepActiveVisible(threads, shownAtFirst, ({ active }) => active);
  // A project that has only archived threads doesn't count as empty, while the personal list does.
  const isEmpty = threads.length === 0 && !(nested && archived.length > 0);
  return (
    <ul ref={list}>
      {isEmpty && (
        <li>
          <NoThreads model={model} projectId={projectId} />
        </li>
      )}
      <ThreadRows threads={shown} mostRows={threads.length} {...rows} />
      {threads.length > shownAtFirst && (
        <li>
          <MoreToggle all={all} nested={nested} onChange={showAll} />
        </li>
      )}
      <ArchivedThreads threads={archived} {...rows} />
    </ul>
  );
}
