import type { ChatState } from '../chatState.ts';
import type { ChatThread } from './thread.ts';

type Changes = Partial<ChatThread>;

/** The threads of the store, as its actions find and change them. */
export function threadsIn(set: (change: Partial<ChatState>) => void, get: () => ChatState) {
  const change = (key: string, changes: Changes | ((thread: ChatThread) => Changes)): void => {
    const next = (thread: ChatThread) => ({
      ...thread,
      ...(typeof changes === 'function' ? changes(thread) : changes),
    });
    set({
      threads: get().threads.map((thread) => (thread.key === key ? next(thread) : thread)),
    });
  };
  return {
    set,
    get,
    change,
    find: (key: string) => get().threads.find((thread) => thread.key === key),
    findRemote: (threadId: string) => get().threads.find(({ remoteId }) => remoteId === threadId),
    /** Gives a thread the id that the service has for it. A list that was faster may hold it a second time. */
    name(key: string, remoteId: string): void {
      const { threads, activeKey } = get();
      const twin = threads.find((thread) => thread.key !== key && thread.remoteId === remoteId);
      set({
        threads: threads.filter((thread) => thread !== twin),
        activeKey: activeKey === twin?.key ? key : activeKey,
      });
      change(key, { remoteId });
    },
  };
}

export type Threads = ReturnType<typeof threadsIn>;
