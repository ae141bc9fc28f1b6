import type { ShellThread, ThreadRowActions } from './shellThreads.ts';
import { SidebarRows } from '../SidebarRows.tsx';
import { ThreadItem } from './ThreadItem.tsx';

export interface ThreadRowsProps {
  threads: ShellThread[];
  actions: ThreadRowActions;
  /** Whether the rows are below a project. */
  nested?: boolean;
  totalRows?: number;
}

export const SidebarThreadRows = ({ threads, totalRows, ...rest }: ThreadRowsProps) => (
  <SidebarRows
    items={threads}
    itemKey={({ key }) => key}
    rowHeight={33}
    totalRows={totalRows}
    pinnedIndex={threads.findIndex(({ active }) => active)}
    renderItem={(thread) => <ThreadItem thread={thread} {...rest} />}
  />
);
