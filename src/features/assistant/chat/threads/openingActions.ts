import { singleFlight } from '#base/singleFlight.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { chatApi, chatSessionsApi } from '../api.ts';
import { sameInputReferences } from '../input.ts';
import { loadThread, loadThreadMessages } from './loadThread.ts';
import { isUnused } from './threadLists.ts';
import { type ChatMessageView, type ChatThread, isAnswering, newChatThread } from './thread.ts';
import { keptMessageViews, recoverTurnState } from './keptMessages.ts';
import { withListed, withListedSince } from './threadListing.ts';
import type { Threads } from './threads.ts';
import {
  firstTurnsUnderWay,
  forgetTurn,
  type TurnUnderWay,
  turnUnderWay,
} from '../turns/turnsUnderWay.ts';

type History = Awaited<ReturnType<typeof loadThread>>;

const isSameMessage = (one: ChatMessageView, other: ChatMessageView): boolean =>
  one.role === other.role &&
  (one.text === other.text || Boolean(one.pending)) &&
  sameInputReferences(one.inputReferences, other.inputReferences);

/** Returns the messages of this page (`said`) that are missing from the stored messages (`kept`). */
export function unkeptMessages(said: ChatMessageView[], kept: ChatMessageView[]) {
  const most = Math.min(said.length, kept.length);
  for (let count = most; count > 0; count -= 1) {
    const last = kept.slice(-count);
    if (last.every((message, place) => isSameMessage(said[place]!, message)))
      return said.slice(count);
  }
  return said;
}

/** Creates the actions that open and refresh threads. */
export function openingActions(
  { set, get, find, findById, change, renew, removeSent }: Threads,
  resumeTurn: (key: string, turn: TurnUnderWay, isAsked: boolean) => void,
) {
  /** Merges the stored thread with the messages that this page has added during the request. */
  function withHistory(known: ChatThread, { thread, messages, proposals }: History): ChatThread {
    const kept = keptMessageViews(messages);
    // The user may ask an older question again, so ignore messages that were stored before this page's first question.
    const since = keptMessageViews(messages.slice(known.countBefore));
    const unkept = unkeptMessages(known.messages, since);
    const isIdle = unkept.length === 0 && !isAnswering(known);
    return {
      ...(thread ? { ...withListed(thread, known), updatedAt: known.updatedAt } : known),
      messages: [...kept, ...unkept],
      proposals,
      historyLoaded: true,
      ...(isIdle && recoverTurnState(messages)),
    };
  }

  /** Resumes a turn that was interrupted by a reload. */
  function resume(thread: ChatThread): void {
    const { key, threadId, messages } = thread;
    const turn = threadId && turnUnderWay(threadId);
    if (!turn || isAnswering(thread)) return;
    const question = messages.findLast(
      ({ id, role, text }) =>
        role === 'user' && (id === turn.idempotencyKey || text === turn.input.display_text.trim()),
    );
    if (question && question !== messages.at(-1)) {
      // The service has answered after the page was closed.
      forgetTurn(turn.idempotencyKey);
      removeSent(key, question.text);
    } else resumeTurn(key, turn, question !== undefined);
  }

  /** Resumes the first question of a thread if the page was reloaded before the service had confirmed it. */
  function resumeFirstQuestion(turn: TurnUnderWay): void {
    const { threads, activeKey } = get();
    const isKnown = threads.some(({ messages }) =>
      messages.some(({ id }) => id === turn.idempotencyKey),
    );
    if (isKnown) return;
    const { project_id: projectId } = turn.input;
    const shown = find(activeKey);
    const isFree = shown && isUnused(shown) && shown.projectId === projectId;
    const thread = isFree ? shown : newChatThread(projectId);
    set({ threads: [thread, ...threads.filter(({ key }) => key !== thread.key)] });
    resumeTurn(thread.key, turn, false);
  }

  const loadHistory = singleFlight(
    async (key: string, threadId: string): Promise<void> => {
      if (find(key)?.historyError) change(key, { historyError: undefined });
      try {
        const history = await loadThread(threadId);
        change(key, (thread) => withHistory(thread, history));
        const thread = find(key);
        if (thread) resume(thread);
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
      if (session)
        change(key, { ...withListedSince(session, before, now), updatedAt: now.updatedAt });
      const version = JSON.stringify([session?.message_count, session?.updated_at]);
      if (session && loadedVersions.get(key) === version) return;
      const { messages } = await loadThreadMessages(threadId);
      if (!isUntouched()) return;
      loadedVersions.set(key, version);
      const kept = keptMessageViews(messages);
      const isSame =
        kept.length === before.messages.length &&
        unkeptMessages(before.messages, kept).length === 0;
      if (!isSame) change(key, { messages: kept, ...recoverTurnState(messages) });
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
    resumeFirstQuestions: () => firstTurnsUnderWay().forEach(resumeFirstQuestion),

    /** Loads a thread and shows it, unless the user has opened another one. Returns false if the id is empty. */
    async openThread(wanted: string, signal?: AbortSignal): Promise<boolean> {
      const threadId = wanted.trim();
      if (!threadId) return false;
      const known = findById(threadId);
      if (known) {
        showThread(known.key);
        return true;
      }
      const history = await loadThread(threadId);
      const listed = findById(threadId);
      if (listed) {
        if (!listed.historyLoaded) {
          change(listed.key, (thread) => withHistory(thread, history));
          resume(find(listed.key)!);
        }
        if (!signal?.aborted) set({ activeKey: listed.key });
        return true;
      }
      const first = { ...newChatThread(), key: threadId, threadId };
      const thread = withHistory(first, history);
      const updatedAt = Date.parse(history.thread?.updated_at ?? '') || Date.now();
      set({ threads: [{ ...thread, updatedAt }, ...get().threads] });
      if (!signal?.aborted) set({ activeKey: threadId });
      resume(thread);
      return true;
    },
  };
}
