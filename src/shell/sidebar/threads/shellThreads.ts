import { type ChatThread, isAnswering } from '#features/assistant/chat/threads/thread.ts';
import { recentThreads, threadTitle } from '#features/assistant/chat/threads/threadLists.ts';
import { threadPath, unsentThreadPath } from '#routing/threadRoute.ts';

/** A thread as a row of the sidebar. */
export interface ShellThread {
  key: string;
  path: string;
  /** Set when the service doesn't know the thread yet. The user can only open and delete such a thread. */
  isUnsent?: boolean;
  title: string;
  status: 'idle' | 'running' | 'attention' | 'error';
  /** Whether the page shows this thread. */
  active: boolean;
  projectId?: string;
  archived: boolean;
}

export interface ThreadRowActions {
  rename: (thread: ShellThread, title: string) => void;
  setArchived: (thread: ShellThread, archived: boolean) => void;
  remove: (thread: ShellThread) => void;
}

function threadStatus(thread: ChatThread): ShellThread['status'] {
  if (isAnswering(thread)) return 'running';
  if (thread.proposals.some(({ status }) => status === 'pending')) return 'attention';
  return thread.failure ? 'error' : 'idle';
}

/**
 * Returns the rows for the threads, the newest first. A thread has no row while its first question is being sent. If
 * that fails, it gets a row.
 */
export const toShellThreads = (threads: ChatThread[], currentKey?: string): ShellThread[] =>
  recentThreads(threads).flatMap((thread) => {
    const { key, threadId, projectId } = thread;
    if (!threadId && isAnswering(thread)) return [];
    return {
      key,
      path: threadPath(thread) ?? unsentThreadPath(key, projectId),
      isUnsent: !threadId,
      title: threadTitle(thread),
      status: threadStatus(thread),
      active: key === currentKey,
      projectId,
      archived: thread.archived ?? false,
    };
  });

/** Returns the first items, and also the active one if it comes later. */
export function keepActiveVisible<Item>(
  items: Item[],
  count: number,
  isActive: (item: Item) => boolean,
): Item[] {
  const active = items.slice(count).find(isActive);
  return active ? [...items.slice(0, count), active] : items.slice(0, count);
}
