import { singleFlight } from '#base/singleFlight.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { chatApi, chatSessionsApi } from '../api.ts';
import { loadThread, loadThreadMessages } from './loadThread.ts';
import { hasSameMessages, type History, mergeHistory } from './mergeHistory.ts';
import { storedMessageViews, recoverTurnState } from './storedMessages.ts';
import { newChatThread } from './thread.ts';
import { withListedSince } from './threadListing.ts';
import type { Threads } from './threads.ts';

/** Creates the actions that open and refresh threads. */
export function openingActions(
  { set, get, find, findById, change, renew }: Threads,
  resumeThread: (key: string) => void,
) {
  /** Shows the stored messages of a thread, and resumes its last turn. */
  function showHistory(key: string, history: History): void {
    const before = find(key);
    change(key, (thread) => mergeHistory(thread, history));
    // The user may have asked a question while the messages were loading.
    if (before && !before.turn) resumeThread(key);
  }

  const loadHistory = singleFlight(
    async (key: string, threadId: string): Promise<void> => {
      if (find(key)?.historyError) change(key, { historyError: undefined });
      try {
        showHistory(key, await loadThread(threadId));
      } catch (failure) {
        change(key, { historyError: failure });
      }
    },
    (key) => key,
  );

  /**
   * The version of each thread when its messages were last loaded: the message count and the time of the last change.
   */
  const loadedVersions = new Map<string, string>();

  /**
   * Loads new messages and decisions from other devices. If the thread was deleted, replaces it with a new one. Ignores
   * other failures.
   */
  async function refreshThread(key: string): Promise<void> {
    const before = find(key);
    if (!before?.threadId || !before.historyLoaded) return;
    const { threadId, turn, stopping } = before;
    // Don't refresh during a turn. The service stores a partial answer only after the turn, so the answer would
    // disappear from the page.
    if (stopping || (turn && turn.state !== 'stopped')) return;
    const isUntouched = () => {
      const now = find(key);
      return now?.messages === before.messages && now.turn === turn;
    };
    try {
      const [{ session }, proposals] = await Promise.all([
        chatSessionsApi.getChatSessionMessages(threadId, undefined, 1),
        chatApi.listProfileChatToolProposals(threadId).catch(() => undefined),
      ]);
      if (!isUntouched()) return;
      if (proposals) change(key, { proposals });
      const now = find(key)!;
      // The user may have renamed or archived the thread during the request, so compare it with its state before.
      if (session)
        change(key, { ...withListedSince(session, before, now), updatedAt: now.updatedAt });
      const version = JSON.stringify([session?.message_count, session?.updated_at]);
      if (session && loadedVersions.get(key) === version) return;
      const { messages } = await loadThreadMessages(threadId);
      if (!isUntouched()) return;
      loadedVersions.set(key, version);
      const stored = storedMessageViews(messages);
      // Equal messages keep their ids. Otherwise, the page would render all rows again.
      if (!hasSameMessages(before.messages, stored))
        change(key, { messages: stored, ...recoverTurnState(messages) });
    } catch (failure) {
      if (isNotFoundError(failure) && isUntouched()) renew(key);
    }
  }

  function showThread(key: string): void {
    const thread = find(key);
    if (!thread) return;
    const isOpened = get().activeKey !== key;
    set({ activeKey: key });
    if (thread.threadId && !thread.historyLoaded) void loadHistory(key, thread.threadId);
    else if (isOpened) void refreshThread(key);
  }

  return {
    /** Shows a thread at once, and loads its messages. Stores a failure in `historyError`. */
    showThread,
    refreshThread,

    /** Loads a thread and shows it, unless the user has opened another one. Returns false if the id is empty. */
    async openThread(requestedId: string, signal?: AbortSignal): Promise<boolean> {
      const threadId = requestedId.trim();
      if (!threadId) return false;
      const existing = findById(threadId);
      if (existing) {
        showThread(existing.key);
        return true;
      }
      const history = await loadThread(threadId);
      const listed = findById(threadId);
      const updatedAt = Date.parse(history.thread?.updated_at ?? '') || Date.now();
      const thread = listed ?? {
        ...newChatThread(),
        key: threadId,
        threadId,
        historyLoaded: false,
        updatedAt,
      };
      if (!listed) set({ threads: [thread, ...get().threads] });
      if (!thread.historyLoaded) showHistory(thread.key, history);
      if (!signal?.aborted) set({ activeKey: thread.key });
      return true;
    },
  };
}
