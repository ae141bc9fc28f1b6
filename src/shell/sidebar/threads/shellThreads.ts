import { recentThreads, threadTitle } from '#features/assistant/chat/threads/threadLists.ts';
import { type ChatThread, isAnswering } from '#features/assistant/chat/threads/thread.ts';
import { threadPath, unsentThreadPath } from '#routing/threadRoute.ts';

/** A thread as a row of the sidebar. */
export interface ShellThread {
  key: string;
  path: string;
  /** The service does not know it yet: it can only be opened and deleted. */
  isUnsent?: boolean;
  title: string;
  status: 'idle' | 'running' | 'attention' | 'error';
  /** The page shows it. */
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

/** The newest first. A thread whose first question is on its way has no row yet. */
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

/** The first items, and the active one if it comes later. */
export function keepActiveVisible<Item>(
  items: Item[],
  count: number,
  isActive: (item: Item) => boolean,
): Item[] {
  const active = items.slice(count).find(isActive);
  return active ? [...items.slice(0, count), active] : items.slice(0, count);
}
