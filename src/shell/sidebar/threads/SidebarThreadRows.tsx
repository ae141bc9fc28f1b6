/*
 * Wraps each thread in a list item keyed by the thread, so a row keeps its state when the list
 * expands or changes order; the caller provides the surrounding list element.
 */
import type { ShellThread, ThreadRowActions } from './shellThreads.ts';
import { ThreadItem } from './ThreadItem.tsx';

export interface ThreadRowsProps {
  threads: ShellThread[];
  actions: ThreadRowActions;
  /** Whether the rows are below a project. */
  nested?: boolean;
}

export const SidebarThreadRows = ({ threads, ...rest }: ThreadRowsProps) =>
  threads.map((thread) => (
    <li key={thread.key}>
      <ThreadItem thread={thread} {...rest} />
    </li>
  ));
