import { recentThreads, sessionTitle } from '#features/assistant/chat/threads/sessionLists.ts';
import type { ChatSessionState } from '#features/assistant/chat/threads/sessionState.ts';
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

function threadStatus({ chatting, proposals, chatError }: ChatSessionState): ShellThread['status'] {
  if (chatting) return 'running';
  if (proposals.some(({ status }) => status === 'pending')) return 'attention';
  return chatError ? 'error' : 'idle';
}

/** The newest first. A thread that has no address yet has no row. */
export const toShellThreads = (sessions: ChatSessionState[], activeId?: string): ShellThread[] =>
  recentThreads(sessions).flatMap((session) => {
    const path = threadPath(session);
    if (!path) return [];
    return {
      key: session.key,
      path,
      title: sessionTitle(session),
      status: threadStatus(session),
      active: session.remoteSessionId === activeId,
      projectId: session.projectId,
      archived: session.archived ?? false,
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
