import { t } from '#i18n/texts.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import type { ChatState } from '../chatState.ts';
import { forgetTurnsOf } from '../turns/turnsUnderWay.ts';
import { unsentQuestions } from '../unsentQuestions.ts';
import {
  joinedQuestion,
  type NextQuestion,
  nothingNext,
  type WrittenQuestion,
} from './nextQuestion.ts';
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

/** The threads of the store, as its actions find and change them. The device keeps what they have not sent. */
export function threadsIn(store: (change: Partial<ChatState>) => void, get: () => ChatState) {
  const unsent = unsentQuestions((key, next) => changeNext(key, next));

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
  /** Changes what the user prepares in a thread. */
  const changeNext = (key: string, changes: Changes<NextQuestion>): void =>
    change(key, ({ next }) => ({ next: changed(next, changes) }));
  const find = (key: string) => get().threads.find((thread) => thread.key === key);

  /** Gives a thread what an earlier page has left for it. */
  async function findUnsent(key: string): Promise<void> {
    const thread = find(key);
    if (thread) await unsent.find(thread);
  }

  return {
    set,
    get,
    change,
    changeNext,
    find,
    unsent,
    findUnsent,
    /** A turn has ended. Nothing changes where another one, or none, is in its place. */
    endTurn: (key: string, ended: RunningTurn, turn?: Turn): void =>
      change(key, (thread) => (thread.turn === ended ? { turn } : {})),
    findById: (wantedId: string) => get().threads.find(({ threadId }) => threadId === wantedId),
    /** Gives a thread the id that the service has for it. A list that was faster may hold it a second time. */
    name(key: string, threadId: string): void {
      const { threads, activeKey } = get();
      const twin = threads.find((thread) => thread.key !== key && thread.threadId === threadId);
      const named = (thread: ChatThread): ChatThread => ({
        ...thread,
        threadId,
        next: twin ? joinedQuestion(thread.next, twin.next) : thread.next,
      });
      set({
        threads: threads
          .filter((thread) => thread !== twin)
          .map((thread) => (thread.key === key ? named(thread) : thread)),
        activeKey: activeKey === twin?.key ? key : activeKey,
      });
    },
    /** Forgets a thread, and all that goes on in it. */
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
    /** Has whoever begins a thread find words and files whose own is gone, beside those that wait there already. */
    keepForNew(words: WrittenQuestion, projectId?: string): void {
      if (!words.text && words.attachments.length === 0) return;
      const known = threadsOfProject(get().threads, projectId).find(isUnused);
      const thread = known ?? newChatThread(projectId);
      if (!known) set({ threads: [...get().threads, thread] });
      void findUnsent(thread.key);
      changeNext(thread.key, (next) => joinedQuestion(next, words));
    },
    /** Deleted elsewhere, a thread leaves a new one, with what the user was writing there or could not send. */
    renew(key: string): void {
      const deleted = find(key);
      if (!deleted) return;
      const { projectId, title, messages, next } = deleted;
      const failed = unansweredTurn(deleted)?.input;
      const question = failed && messages.findLast(({ role }) => role === 'user');
      // Nothing is asked in either: what waits in the other one would not be found.
      const unused = question
        ? undefined
        : threadsOfProject(get().threads, projectId).find(isUnused);
      const renewed: ChatThread = {
        ...newChatThread(projectId),
        key,
        failure: { message: t('ui2.threadView.header.deletedElsewhere'), remedy: 'retry' },
        next: joinedQuestion(next, unused?.next ?? nothingNext),
        ...(question && {
          title,
          messages: [question],
          turn: { state: 'failed', input: failed },
          next: { ...next, sent: failed.display_text },
        }),
      };
      set({
        threads: get().threads.map((thread) => {
          if (thread === deleted) return renewed;
          const next = { ...thread.next, ...nothingNext, document: undefined, skill: undefined };
          return thread === unused ? { ...thread, next } : thread;
        }),
      });
      if (!question) void findUnsent(key);
    },
  };
}

export type Threads = ReturnType<typeof threadsIn>;
