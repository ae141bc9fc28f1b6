import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { t } from '#i18n/texts.ts';
import type { ChatState } from '../chatState.ts';
import { type Draft, joinTexts } from '../drafts/draft.ts';
import { placeOf, readTexts, storeTexts } from '../drafts/storedTexts.ts';
import {
  type ChatThread,
  newChatThread,
  type RunningTurn,
  stopThread,
  type Turn,
  unansweredTurn,
} from './thread.ts';

type Changes<Of> = Partial<Of> | ((now: Of) => Partial<Of>);

const changed = <Of>(now: Of, changes: Changes<Of>): Of => ({
  ...now,
  ...(typeof changes === 'function' ? changes(now) : changes),
});

/** Creates the functions with which the store's actions find and change threads, and which store their unsent texts. */
export function threadsIn(set: (change: Partial<ChatState>) => void, get: () => ChatState) {
  /** The texts that were stored before this page was loaded, by place. `restoreText` removes those that it restores. */
  let earlierTexts: ReturnType<typeof readTexts> | undefined;
  const find = (key: string) => get().threads.find((thread) => thread.key === key);

  const saveTexts = (changed: readonly ChatThread[]): void =>
    new Set(changed.map(placeOf)).forEach((place) => storeTexts(place, get().threads));

  function replace(before: ChatThread, now: ChatThread): void {
    set({ threads: get().threads.map((thread) => (thread === before ? now : thread)) });
    const isSaved =
      now.draft.text === before.draft.text &&
      now.unreceivedText === before.unreceivedText &&
      placeOf(now) === placeOf(before);
    if (!isSaved) saveTexts([now, before]);
  }

  function change(key: string, changes: Changes<ChatThread>): void {
    const thread = find(key);
    if (thread) replace(thread, changed(thread, changes));
  }
  const changeDraft = (key: string, changes: Changes<Draft>): void =>
    change(key, ({ draft }) => ({ draft: changed(draft, changes) }));

  /** Adds the text that was unsent before a reload to the draft of its thread. */
  function restoreText(key: string): void {
    const thread = find(key);
    if (!thread) return;
    // Read the stored texts only once, because this page stores its own texts in the same record. A question that is
    // being sent would otherwise return to the text field.
    earlierTexts ??= readTexts();
    const place = placeOf(thread);
    const text = earlierTexts[place];
    delete earlierTexts[place];
    if (text) changeDraft(key, (draft) => ({ text: joinTexts([draft.text, text]) }));
  }

  /** Removes threads with their drafts from this page and device. */
  function drop(dropped: readonly ChatThread[]): void {
    const { threads, activeKey } = get();
    const others = threads.filter((thread) => !dropped.includes(thread));
    const remaining = others.length > 0 ? others : [newChatThread()];
    const isActiveKept = remaining.some(({ key }) => key === activeKey);
    set({ threads: remaining, activeKey: isActiveKept ? activeKey : remaining[0]!.key });
    // The threads are gone, so this removes their stored texts.
    saveTexts(dropped);
  }

  return {
    set,
    get,
    change,
    changeDraft,
    find,
    drop,
    restoreText,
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
      const { draft } = thread;
      const text = twin?.draft.text ? joinTexts([draft.text, twin.draft.text]) : draft.text;
      replace(thread, { ...thread, threadId, draft: { ...draft, text } });
    },
    /** Aborts the requests of a thread, and removes the thread with its draft. */
    remove(key: string): void {
      const thread = find(key);
      if (!thread) return;
      stopThread(thread);
      useWorkspaceMeetingStore.getState().removeThreadMeeting(key);
      drop([thread]);
    },
    /**
     * Replaces a thread that was deleted elsewhere with a new one that has the same draft. An unanswered question returns
     * to the text field.
     */
    renew(key: string): void {
      const deleted = find(key);
      if (!deleted) return;
      const { projectId, preparing, draft } = deleted;
      const question = unansweredTurn(deleted)?.input.display_text;
      const text = question ? joinTexts([question, draft.text]) : draft.text;
      const reason = projectId ? 'lostInProject' : 'deletedElsewhere';
      const renewed: ChatThread = {
        ...newChatThread(projectId),
        key,
        preparing,
        failure: { message: t(`ui2.threadView.header.${reason}`) },
        draft: { ...draft, text },
      };
      // "New thread" shows the first unused thread, so another one must not hide this draft.
      set({ threads: [renewed, ...get().threads.filter((thread) => thread !== deleted)] });
      saveTexts([renewed, deleted]);
    },
  };
}

export type Threads = ReturnType<typeof threadsIn>;
