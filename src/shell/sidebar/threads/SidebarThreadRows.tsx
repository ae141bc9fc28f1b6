import type { ShellThread, ThreadRowActions } from './shellThreads.ts';
import { SidebarRows } from '../SidebarRows.tsx';
import { ThreadItem } from './ThreadItem.tsx';

export interface ThreadRowsProps {
  threads: ShellThread[];
  actions: ThreadRowActions;
  /** Whether the rows are below a project. */
  nested?: boolean;
  mostRows?: number;
}

export const SidebarThreadRows = ({ threads, mostRows, ...rest }: ThreadRowsProps) => (
  <SidebarRows
    items={threads}
    itemKey={({ key }) => key}
    rowHeight={33}
    mostRows={mostRows}
    pinnedIndex={threads.findIndex(({ active }) => active)}
    renderItem={(thread) => <ThreadItem thread={thread} {...rest} />}
  />
);
