import { recentThreads, threadTitle } from '#features/assistant/chat/threads/threadLists.ts';
import type { ChatThread } from '#features/assistant/chat/threads/thread.ts';
import { threadPath } from '#routing/threadRoute.ts';

/** A thread as a row of the sidebar. */
export interface ShellThread {
  key: string;
  path: string;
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

function threadStatus({ chatting, proposals, chatError }: ChatThread): ShellThread['status'] {
  if (chatting) return 'running';
  if (proposals.some(({ status }) => status === 'pending')) return 'attention';
  return chatError ? 'error' : 'idle';
}

/** The newest first. A thread that has no address yet has no row. */
export const toShellThreads = (threads: ChatThread[], activeId?: string): ShellThread[] =>
  recentThreads(threads).flatMap((thread) => {
    const path = threadPath(thread);
    if (!path) return [];
    return {
      key: thread.key,
      path,
      title: threadTitle(thread),
      status: threadStatus(thread),
      active: thread.remoteId === activeId,
      projectId: thread.projectId,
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
