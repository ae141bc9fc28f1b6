import { t } from '#i18n/texts.ts';
import type { ChatState } from '../chatState.ts';
import { draftOf, joinedTexts, useDraftStore } from '../drafts.ts';
import { type ChatThread, newChatThread, type RunningTurn, type Turn } from './thread.ts';
import { isUnused, threadsOfProject } from './threadLists.ts';
import { useTurnInputs } from '../turnInputs.ts';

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
  const find = (key: string) => get().threads.find((thread) => thread.key === key);
  return {
    set,
    get,
    change,
    find,
    /** A turn has ended. Whoever deletes a thread, or signs out, has ended it before. */
    endTurn: (key: string, ended: RunningTurn, turn?: Turn): void =>
      change(key, (thread) => (thread.turn === ended ? { turn } : {})),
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
      const named = find(key);
      if (named) useTurnInputs.getState().moveFiles(named);
    },
    /** Has whoever begins a thread find words whose own is gone, beside those that wait there already. */
    keepForNew(words: string, projectId?: string): ChatThread {
      const { threads } = get();
      const known = threadsOfProject(threads, projectId).find(isUnused);
      const next = known ?? newChatThread(projectId);
      if (!known) set({ threads: [...threads, next] });
      useDraftStore.getState().setDraft(next, joinedTexts([draftOf(next), words]));
      return next;
    },
    /** Deleted elsewhere, a thread leaves a new one, with what the user was writing there or could not send. */
    renew(key: string): void {
      const deleted = find(key);
      if (!deleted) return;
      const { projectId, messages, turn } = deleted;
      const failed = turn?.state === 'failed' ? turn.input : undefined;
      const question = failed && messages.findLast(({ role }) => role === 'user');
      const renewed: ChatThread = {
        ...newChatThread(projectId),
        key,
        chatError: t('ui2.threadView.header.deletedElsewhere'),
        ...(question && {
          title: deleted.title,
          messages: [question],
          turn: { state: 'failed', input: failed },
        }),
      };
      const { setDraft, sendDraft } = useDraftStore.getState();
      const others = threadsOfProject(get().threads, projectId).find(isUnused);
      const waiting = others ? draftOf(others) : '';
      const isJoined = !question && waiting !== '';
      const written = joinedTexts([draftOf(deleted), isJoined ? waiting : '']);
      const words = written || failed?.display_text;
      // The device keeps both.
      if (others && waiting) setDraft(others, isJoined ? '' : waiting);
      if (words) setDraft(deleted, '');
      set({ threads: get().threads.map((thread) => (thread === deleted ? renewed : thread)) });
      if (words) setDraft(renewed, words);
      useTurnInputs.getState().moveFiles(renewed);
      // The question stands among the messages, and the device keeps it as it does every one that has not arrived.
      if (words && !written) sendDraft(renewed);
    },
  };
}

export type Threads = ReturnType<typeof threadsIn>;
