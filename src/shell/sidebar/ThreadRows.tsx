/*
 * Adapts threads to `SidebarRows`, which switches to a windowed list above 50 rows.
 */
import type { ShellThread, ThreadRowActions } from './shellThreads.ts';
import { SidebarRows } from './SidebarRows.tsx';
import { ThreadItem } from './ThreadItem.tsx';

export interface ThreadRowsProps {
  threads: ShellThread[];
  actions: ThreadRowActions;
  /** Below a project. */
  nested?: boolean;
}

/**
 * `pinnedIndex` is -1 when no thread is active. `rest` carries `actions` and `nested` to each row.
 */
export const ThreadRows = ({ threads, ...rest }: ThreadRowsProps) => (
  <SidebarRows
    items={threads}
    itemKey={({ key }) => key}
    rowHeight={33}
    pinnedIndex={threads.findIndex(({ active }) => active)}
    renderItem={(thread) => <ThreadItem thread={thread} {...rest} />}
  />
);
