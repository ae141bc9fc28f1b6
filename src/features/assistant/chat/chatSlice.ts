import '#base/unbuilt.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { chatSessionsApi } from './api.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { listAllChatSessions } from './listAllChatSessions.ts';
import { maxThreadTitleLength } from './maxThreadTitleLength.ts';
import type { ProfileChatSession } from './session.ts';
import type { ChatSessionState } from './sessionState.ts';

export interface ChatState {
  sessions: ChatSessionState[];
  /** The failure of the last attempt to load the threads. */
  sessionsError?: unknown;
}

export const firstChatState = (): ChatState => ({ sessions: [] });

/** What the service says of a thread, over what this client knows of it. */
function withListed(listed: ProfileChatSession, known?: ChatSessionState): ChatSessionState {
  const timeOf = (time?: string) => Date.parse(time ?? '') || undefined;
  return {
    key: listed.session_id,
    messages: [],
    proposals: [],
    chatting: false,
    ...known,
    remoteSessionId: listed.session_id,
    projectId: listed.project_id ?? known?.projectId,
    title: listed.title || known?.title || '',
    titleCustomized: listed.title_customized,
    archived: listed.archived,
    createdAt: timeOf(listed.created_at) ?? known?.createdAt ?? Date.now(),
    updatedAt: timeOf(listed.updated_at) ?? known?.updatedAt ?? Date.now(),
  };
}

/** The threads of the profile store, and what can be done with them. */
export function createChatSlice(set: (change: Partial<ChatState>) => void, get: () => ChatState) {
  const find = (key: string) => get().sessions.find((session) => session.key === key);
  const change = (key: string, changes: Partial<ChatSessionState>) =>
    set({
      sessions: get().sessions.map((session) =>
        session.key === key ? { ...session, ...changes } : session,
      ),
    });
  const merge = (listed: ProfileChatSession[]) =>
    listed.map((session) =>
      withListed(
        session,
        get().sessions.find(({ remoteSessionId }) => remoteSessionId === session.session_id),
      ),
    );

  return {
    /** A failure stays in the state. */
    loadSessions: singleFlight(async () => {
      try {
        const listed = await listAllChatSessions();
        const unsent = get().sessions.filter((session) => !session.remoteSessionId);
        set({ sessions: [...unsent, ...merge(listed)], sessionsError: undefined });
      } catch (failure) {
        set({ sessionsError: failure });
      }
    }),
    async loadProjectSessions(projectId: string): Promise<void> {
      const listed = await listAllChatSessions(projectId);
      const merged = new Map(merge(listed).map((session) => [session.key, session]));
      const known = get().sessions.map((session) => merged.get(session.key) ?? session);
      set({ sessions: [...new Set([...known, ...merged.values()])] });
    },
    /** Shows the new title at once, and the old one again if the service refuses it. */
    async renameSession(key: string, wanted: string): Promise<void> {
      const session = find(key);
      const title = wanted.trim().slice(0, maxThreadTitleLength);
      if (!session?.remoteSessionId || !title || title === session.title) return;
      change(key, { title, titleCustomized: true });
      try {
        await chatSessionsApi.renameChatSession(session.remoteSessionId, title);
      } catch (failure) {
        const { title: before, titleCustomized } = session;
        if (find(key)?.title === title) change(key, { title: before, titleCustomized });
        throw failure;
      }
    },
    /** Shows the thread in its new place at once, and in the old one again if the service refuses. */
    async setSessionArchived(key: string, archived: boolean): Promise<void> {
      const session = find(key);
      if (!session?.remoteSessionId || Boolean(session.archived) === archived) return;
      change(key, { archived });
      try {
        await chatSessionsApi.setChatSessionArchived(session.remoteSessionId, archived);
      } catch (failure) {
        if (find(key)?.archived === archived) change(key, { archived: !archived });
        throw failure;
      }
    },
    async deleteSession(key: string): Promise<void> {
      const session = find(key);
      if (!session) return;
      if (session.remoteSessionId) {
        await chatSessionsApi
          .deleteChatSession(session.remoteSessionId)
          .catch((failure: unknown) => {
            if (!isNotFoundError(failure)) throw failure;
          });
      }
      set({ sessions: get().sessions.filter((other) => other.key !== key) });
    },
  };
}
