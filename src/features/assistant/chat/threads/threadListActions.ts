import { cutText } from '#base/cutText.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { retry } from '#base/retry.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { chatSessionsApi } from '../api.ts';
import { useDraftStore } from '../drafts.ts';
import { listAllChatSessions } from './listAllChatSessions.ts';
import { maxThreadTitleLength } from './maxThreadTitleLength.ts';
import type { RunningTurns } from '../turns/runningTurns.ts';
import type { ProfileChatSession } from './session.ts';
import { isUnused, sessionsOfProject } from './sessionLists.ts';
import { type ChatSessionState, newChatSession } from './sessionState.ts';
import type { Threads } from './threads.ts';

const timeOf = (time?: string) => Date.parse(time ?? '') || undefined;

/** What the service says of a thread, over what this client knows of it. */
export function withListed(listed: ProfileChatSession, known?: ChatSessionState): ChatSessionState {
  const first = known ?? { ...newChatSession(), key: listed.session_id, historyLoaded: false };
  return {
    ...first,
    remoteSessionId: listed.session_id,
    projectId: listed.project_id ?? first.projectId,
    title: listed.title || first.title,
    titleCustomized: listed.title_customized,
    archived: listed.archived,
    createdAt: timeOf(listed.created_at) ?? first.createdAt,
    updatedAt: timeOf(listed.updated_at) ?? first.updatedAt,
  };
}

/** The list of threads: to load, to rename, to archive, to delete. */
export function threadListActions(
  { set, get, find, findRemote, change }: Threads,
  running: RunningTurns,
  signal: AbortSignal,
) {
  /** Takes over what the service lists, but for what the user has changed or deleted since it was asked. */
  const merge = (listed: ProfileChatSession[], asked: ChatSessionState[]): ChatSessionState[] => {
    const before = new Map(asked.map((session) => [session.remoteSessionId, session]));
    return listed.flatMap((session) => {
      const known = findRemote(session.session_id);
      const then = before.get(session.session_id);
      if (then && !known) return [];
      const merged = withListed(session, known);
      if (!then || !known) return merged;
      const { title, titleCustomized, archived } = known;
      const isChanged = title !== then.title || archived !== then.archived;
      return isChanged ? { ...merged, title, titleCustomized, archived } : merged;
    });
  };

  return {
    loadSessions: singleFlight(async () => {
      const { sessions: asked } = get();
      const knownBefore = new Set(asked.map(({ remoteSessionId }) => remoteSessionId));
      try {
        const all = await retry(() => listAllChatSessions(), retryDelayAfter, signal);
        const listed = merge(all, asked);
        const keys = new Set(listed.map(({ key }) => key));
        // What began meanwhile is too young for the list, and a running answer has a thread to go to.
        const isYoung = ({ key, remoteSessionId, chatting }: ChatSessionState) =>
          !keys.has(key) && (!remoteSessionId || chatting || !knownBefore.has(remoteSessionId));
        const sessions = [...get().sessions.filter(isYoung), ...listed];
        set({ sessionsReady: true, sessionsError: undefined });
        if (sessions.length === 0) return;
        const isActiveKept = sessions.some(({ key }) => key === get().activeKey);
        set({ sessions, activeKey: isActiveKept ? get().activeKey : sessions[0]!.key });
      } catch (failure) {
        set({ sessionsReady: true, sessionsError: failure });
      }
    }),
    async loadProjectSessions(projectId: string): Promise<void> {
      const { sessions: asked } = get();
      const listed = await listAllChatSessions(projectId);
      const merged = new Map(
        merge(listed, asked).map((session) => [session.key, { ...session, projectId }]),
      );
      const known = get().sessions.map((session) => merged.get(session.key) ?? session);
      set({ sessions: [...new Set([...known, ...merged.values()])] });
    },
    /** Shows the new title at once, and the old one again if the service refuses it. */
    async renameSession(key: string, wanted: string, { force = false } = {}): Promise<void> {
      const session = find(key);
      const title = cutText(wanted.trim(), maxThreadTitleLength);
      if (!session?.remoteSessionId || !title || (title === session.title && !force)) return;
      change(key, { title, titleCustomized: true });
      try {
        const named = await chatSessionsApi.renameChatSession(session.remoteSessionId, title);
        const { title_customized: titleCustomized, archived } = named;
        change(key, { title: named.title || title, titleCustomized, archived });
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
        const moved = await chatSessionsApi.setChatSessionArchived(
          session.remoteSessionId,
          archived,
        );
        change(key, { archived: moved.archived });
      } catch (failure) {
        if (find(key)?.archived === archived) change(key, { archived: !archived });
        throw failure;
      }
    },
    async deleteSession(key: string): Promise<void> {
      const session = find(key);
      const sessionId = session?.remoteSessionId;
      if (sessionId) {
        await chatSessionsApi.deleteChatSession(sessionId).catch(ignoreNotFound);
      }
      running.abort(key);
      if (session) useDraftStore.getState().setDraft(session, '');
      const left = get().sessions.filter((session) => session.key !== key);
      const sessions = left.length > 0 ? left : [newChatSession()];
      const isActiveKept = sessions.some((session) => session.key === get().activeKey);
      set({ sessions, activeKey: isActiveKept ? get().activeKey : sessions[0]!.key });
    },
    /** Shows an empty thread: one that is there already, or a new one. What the user prepares in it stays in its project. */
    newSession(projectId?: string, title = ''): void {
      const unused = sessionsOfProject(get().sessions, projectId).find(isUnused);
      const session = { ...(unused ?? newChatSession()), projectId, title };
      const others = get().sessions;
      set({
        sessions: unused
          ? others.map((each) => (each === unused ? session : each))
          : [session, ...others],
        activeKey: session.key,
      });
    },
  };
}
