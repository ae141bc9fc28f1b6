import { t } from '#i18n/texts.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import type { ChatState } from '../chatState.ts';
import { forgetTurnsOf } from '../turns/turnsUnderWay.ts';
import { unsentQuestions } from '../unsentQuestions.ts';
import { type Draft, emptyDraft, mergeDrafts } from '../drafts/draft.ts';
import {
  type ChatThread,
  newChatThread,
  type RunningTurn,
  stopThread,
  type Turn,
  unansweredTurn,
} from './thread.ts';
import { isUnused, threadsOfProject } from './threadLists.ts';

type Changes<Of> = Partial<Of> | ((now: Of) => Partial<Of>);

const changed = <Of>(now: Of, changes: Changes<Of>): Of => ({
  ...now,
  ...(typeof changes === 'function' ? changes(now) : changes),
});

/**
 * Creates the functions with which the store's actions find and change threads. Each change also stores unsent
 * questions on the device.
 */
export function threadsIn(store: (change: Partial<ChatState>) => void, get: () => ChatState) {
  const unsent = unsentQuestions((key, changes) => change(key, changes));

  function set(change: Partial<ChatState>): void {
    const before = get().threads;
    store(change);
    if (change.threads) unsent.keep(before, get().threads);
  }
  const change = (key: string, changes: Changes<ChatThread>): void =>
    set({
      threads: get().threads.map((thread) =>
        thread.key === key ? changed(thread, changes) : thread,
      ),
    });
  const changeDraft = (key: string, changes: Changes<Draft>): void =>
    change(key, ({ draft }) => ({ draft: changed(draft, changes) }));
  const find = (key: string) => get().threads.find((thread) => thread.key === key);

  /** Adds to a thread's draft what an earlier page has stored for it. */
  async function restoreDraft(key: string): Promise<void> {
    const thread = find(key);
    if (thread) await unsent.find(thread);
  }

  return {
    set,
    get,
    change,
    changeDraft,
    find,
    unsent,
    restoreDraft,
    /** Shows whether a question is being prepared. `control` aborts this. */
    setPreparing: (key: string, control?: AbortController): void =>
      change(key, { preparing: control }),
    /** Replaces an ended turn with `turn`, or removes it. Does nothing if another turn has begun. */
    endTurn: (key: string, ended: RunningTurn, turn?: Turn): void =>
      change(key, (thread) => (thread.turn === ended ? { turn } : {})),
    findById: (wantedId: string) => get().threads.find(({ threadId }) => threadId === wantedId),
    /**
     * Sets the id that the service has given to a thread. If the list contains another thread with this id, the two are
     * merged.
     */
    setThreadId(key: string, threadId: string): void {
      const { threads, activeKey } = get();
      const twin = threads.find((thread) => thread.key !== key && thread.threadId === threadId);
      const withId = (thread: ChatThread): ChatThread => ({
        ...thread,
        threadId,
        draft: twin ? mergeDrafts(thread.draft, twin.draft) : thread.draft,
      });
      set({
        threads: threads
          .filter((thread) => thread !== twin)
          .map((thread) => (thread.key === key ? withId(thread) : thread)),
        activeKey: activeKey === twin?.key ? key : activeKey,
      });
    },
    /** Aborts the requests of a thread, and removes the thread with its draft. */
    remove(key: string): void {
      const thread = find(key);
      if (!thread) return;
      stopThread(thread);
      forgetTurnsOf(thread);
      unsent.forget(thread);
      useWorkspaceMeetingStore.getState().remove(key);
      const left = get().threads.filter((each) => each.key !== key);
      const threads = left.length > 0 ? left : [newChatThread()];
      const isActiveKept = threads.some((each) => each.key === get().activeKey);
      set({ threads, activeKey: isActiveKept ? get().activeKey : threads[0]!.key });
    },
    /** Moves the draft of a removed thread to an unused one, so that the user finds it in the next new thread. */
    keepForNew(draft: Draft, projectId?: string): void {
      if (!draft.text && draft.attachments.length === 0) return;
      const known = threadsOfProject(get().threads, projectId).find(isUnused);
      const thread = known ?? newChatThread(projectId);
      if (!known) set({ threads: [...get().threads, thread] });
      void restoreDraft(thread.key);
      changeDraft(thread.key, (now) => mergeDrafts(now, draft));
    },
    /** Replaces a thread that was deleted elsewhere with a new one. Keeps the draft and an unanswered question. */
    renew(key: string): void {
      const deleted = find(key);
      if (!deleted) return;
      const { projectId, title, messages, draft, preparing, unreceivedText } = deleted;
      const failed = unansweredTurn(deleted)?.input;
      const question = failed && messages.findLast(({ role }) => role === 'user');
      // Without a question, the renewed thread is unused. The chat opens only one unused thread, so join the drafts of
      // both.
      const unused = question
        ? undefined
        : threadsOfProject(get().threads, projectId).find(isUnused);
      const renewed: ChatThread = {
        ...newChatThread(projectId),
        key,
        failure: { message: t('ui2.threadView.header.deletedElsewhere'), remedy: 'retry' },
        draft: mergeDrafts(draft, unused?.draft ?? emptyDraft),
        preparing,
        unreceivedText,
        ...(question && {
          title,
          messages: [question],
          turn: { state: 'failed', input: failed },
          unreceivedText: failed.display_text,
        }),
      };
      set({
        threads: get().threads.map((thread) => {
          if (thread === deleted) return renewed;
          return thread === unused ? { ...thread, draft: emptyDraft } : thread;
        }),
      });
      if (!question) void restoreDraft(key);
    },
  };
}

export type Threads = ReturnType<typeof threadsIn>;
