import { isSameJson } from '#base/isSameJson.ts';
import { t } from '#i18n/texts.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import type { ChatState } from '../chatState.ts';
import { forgetTurnsOf } from '../turns/turnsUnderWay.ts';
import { type Draft, emptyDraft, mergeDrafts, withoutQuestion } from '../drafts/draft.ts';
import { placeOf, savedDrafts } from '../drafts/savedDrafts.ts';
import { onSentElsewhere } from '../drafts/sentQuestions.ts';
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

/** Creates the functions with which the store's actions find and change threads, and which store their drafts. */
export function threadsIn(
  set: (change: Partial<ChatState>) => void,
  get: () => ChatState,
  signal: AbortSignal,
) {
  const drafts = savedDrafts(
    () => get().threads,
    (key, attachments) =>
      changeDraft(key, (draft) => mergeDrafts({ ...emptyDraft, attachments }, draft)),
    signal,
  );
  const find = (key: string) => get().threads.find((thread) => thread.key === key);

  const saveDrafts = (threads: readonly ChatThread[]): void =>
    new Set(threads.map(placeOf)).forEach((place) => drafts.save(place));

  function replace(before: ChatThread, now: ChatThread): void {
    set({ threads: get().threads.map((thread) => (thread === before ? now : thread)) });
    const isSaved =
      now.draft === before.draft &&
      now.unreceivedText === before.unreceivedText &&
      placeOf(now) === placeOf(before);
    // Store files that move at their new place before they are removed from the old one.
    if (!isSaved) saveDrafts([now, before]);
  }

  function change(key: string, changes: Changes<ChatThread>): void {
    const thread = find(key);
    if (thread) replace(thread, changed(thread, changes));
  }
  const changeDraft = (key: string, changes: Changes<Draft>): void =>
    change(key, ({ draft }) => ({ draft: changed(draft, changes) }));

  /** Adds to a thread's draft what an earlier page has stored for it. */
  async function restoreDraft(key: string): Promise<void> {
    const thread = find(key);
    if (!thread) return;
    await drafts.claim(placeOf(thread), (stored) =>
      changeDraft(key, (draft) => mergeDrafts(draft, stored)),
    );
  }

  // Another window may have restored and sent the same draft. Keep a draft that differs in any way.
  onSentElsewhere(({ text, place }) => {
    for (const thread of get().threads.filter((each) => placeOf(each) === place)) {
      if (!isSameJson(thread.draft, { ...emptyDraft, text })) continue;
      drafts.forgetSent(place);
      changeDraft(thread.key, emptyDraft);
    }
  }, signal);

  /** Removes threads with their drafts from this page and device. */
  function drop(dropped: readonly ChatThread[]): void {
    const { threads, activeKey } = get();
    const others = threads.filter((thread) => !dropped.includes(thread));
    const remaining = others.length > 0 ? others : [newChatThread()];
    const isActiveKept = remaining.some(({ key }) => key === activeKey);
    set({ threads: remaining, activeKey: isActiveKept ? activeKey : remaining[0]!.key });
    // The threads are gone, so this removes their stored drafts.
    saveDrafts(dropped);
  }

  return {
    set,
    get,
    change,
    changeDraft,
    find,
    drafts,
    drop,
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
      const thread = find(key);
      if (!thread) return;
      const { threads, activeKey } = get();
      const twin = threads.find((each) => each !== thread && each.threadId === threadId);
      if (twin)
        set({
          threads: threads.filter((each) => each !== twin),
          activeKey: activeKey === twin.key ? key : activeKey,
        });
      const draft = twin ? mergeDrafts(thread.draft, twin.draft) : thread.draft;
      replace(thread, { ...thread, threadId, draft });
    },
    /** Aborts the requests of a thread, and removes the thread with its draft. */
    remove(key: string): void {
      const thread = find(key);
      if (!thread) return;
      stopThread(thread);
      forgetTurnsOf(thread);
      useWorkspaceMeetingStore.getState().removeThreadMeeting(key);
      drop([thread]);
      // Delete what earlier pages have stored for the thread, too.
      if (thread.threadId) void drafts.claim(thread.threadId, () => {});
    },
    /**
     * Removes a question that an earlier page has sent from the restored drafts. It may be in the draft of another new
     * thread, because all of them are stored together.
     */
    removeSent(key: string, question: string): void {
      const place = placeOf(find(key)!);
      drafts.removeSent(place, question);
      for (const thread of get().threads.filter((each) => placeOf(each) === place))
        changeDraft(thread.key, ({ text }) => ({ text: withoutQuestion(text, question) }));
    },
    /** Moves the draft of a removed thread to an unused one, so that the user finds it in the next new thread. */
    keepForNew(draft: Draft, projectId?: string): void {
      if (!draft.text && draft.attachments.length === 0) return;
      const unused = threadsOfProject(get().threads, projectId).find(isUnused);
      const thread = unused ?? newChatThread(projectId);
      if (!unused) set({ threads: [...get().threads, thread] });
      void restoreDraft(thread.key);
      changeDraft(thread.key, (now) => mergeDrafts(now, draft));
    },
    /**
     * Replaces a thread that the service no longer returns with a new one. Keeps the draft and an unanswered question.
     */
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
        failure: {
          message: t(`ui2.threadView.header.${projectId ? 'lostInProject' : 'deletedElsewhere'}`),
          remedy: 'retry',
        },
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
      saveDrafts([renewed, deleted]);
      if (!question) void restoreDraft(key);
    },
  };
}

export type Threads = ReturnType<typeof threadsIn>;
