import type { ChatState } from '../chatState.ts';
import type { ChatSessionState } from './sessionState.ts';

type Changes = Partial<ChatSessionState>;

/** The threads of the store, as its actions find and change them. */
export function threadsIn(set: (change: Partial<ChatState>) => void, get: () => ChatState) {
  const change = (
    key: string,
    changes: Changes | ((session: ChatSessionState) => Changes),
  ): void => {
    const next = (session: ChatSessionState) => ({
      ...session,
      ...(typeof changes === 'function' ? changes(session) : changes),
    });
    set({
      sessions: get().sessions.map((session) => (session.key === key ? next(session) : session)),
    });
  };
  return {
    set,
    get,
    change,
    find: (key: string) => get().sessions.find((session) => session.key === key),
    findRemote: (sessionId: string) =>
      get().sessions.find(({ remoteSessionId }) => remoteSessionId === sessionId),
    /** Gives a thread the id that the service has for it. A list that was faster may hold it a second time. */
    name(key: string, remoteSessionId: string): void {
      const { sessions, activeKey } = get();
      const twin = sessions.find(
        (session) => session.key !== key && session.remoteSessionId === remoteSessionId,
      );
      set({
        sessions: sessions.filter((session) => session !== twin),
        activeKey: activeKey === twin?.key ? key : activeKey,
      });
      change(key, { remoteSessionId });
    },
  };
}

export type Threads = ReturnType<typeof threadsIn>;
