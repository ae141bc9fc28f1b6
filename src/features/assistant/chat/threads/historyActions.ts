import { singleFlight } from '#base/singleFlight.ts';
import { describeApiError } from '#transport/failures/errorInfo.ts';
import { noChatFailure, noFailedTurn } from '../turns/chatFailure.ts';
import { sameInputReferences } from '../input.ts';
import { loadSessionHistory } from './loadSessionHistory.ts';
import { isUnused } from './sessionLists.ts';
import { type ChatMessageView, type ChatSessionState, newChatSession } from './sessionState.ts';
import { mapHistoryMessages, recoverTurnState } from './threadHistory.ts';
import { withListed } from './threadListActions.ts';
import type { Threads } from './threads.ts';
import { chatErrorMessage } from '../turns/turnFailures.ts';
import { forgetTurn, type TurnUnderWay, turnUnderWay } from '../turns/turnsUnderWay.ts';

type History = Awaited<ReturnType<typeof loadSessionHistory>>;

const isSameMessage = (one: ChatMessageView, other: ChatMessageView): boolean =>
  one.role === other.role &&
  (one.text === other.text || Boolean(one.pending)) &&
  sameInputReferences(one.inputReferences, other.inputReferences);

/** What was said here and is not yet among the kept messages: those may end with the first of it. */
export function unkeptMessages(said: ChatMessageView[], kept: ChatMessageView[]) {
  const most = Math.min(said.length, kept.length);
  for (let count = most; count > 0; count -= 1) {
    const last = kept.slice(-count);
    if (last.every((message, place) => isSameMessage(said[place]!, message)))
      return said.slice(count);
  }
  return said;
}

/** Opens threads, with all that was said in them. */
export function historyActions(
  { set, get, find, findRemote, change }: Threads,
  resumeTurn: (key: string, turn: TurnUnderWay, isAsked: boolean) => void,
) {
  /** The thread as the service keeps it, with what was said here meanwhile. */
  function withHistory(
    known: ChatSessionState,
    { session, messages, proposals }: History,
  ): ChatSessionState {
    const kept = mapHistoryMessages(messages);
    const unkept = unkeptMessages(known.messages, kept);
    const isQuiet = unkept.length === 0 && !known.chatting;
    return {
      ...(session ? { ...withListed(session, known), updatedAt: known.updatedAt } : known),
      messages: [...kept, ...unkept],
      proposals,
      historyLoaded: true,
      ...(isQuiet && { ...noChatFailure, ...noFailedTurn, ...recoverTurnState(messages) }),
    };
  }

  /** Goes on with what was asked when the page was left: its answer was coming, or the service never heard of it. */
  function resume({ key, remoteSessionId, messages, chatting }: ChatSessionState): void {
    const turn = remoteSessionId && turnUnderWay(remoteSessionId);
    if (!turn || chatting) return;
    const question = messages.findLast(
      ({ id, role, text }) =>
        role === 'user' && (id === turn.idempotencyKey || text === turn.input.display_text.trim()),
    );
    if (question && question !== messages.at(-1)) forgetTurn(turn.idempotencyKey);
    else resumeTurn(key, turn, question !== undefined);
  }

  /** Goes on with the first question of a thread, of which the page had not heard when it was left. */
  function resumeFirstQuestion(): void {
    const turn = turnUnderWay();
    const { sessions, activeKey } = get();
    const isKnown = sessions.some(({ messages }) =>
      messages.some(({ id }) => id === turn?.idempotencyKey),
    );
    if (!turn || isKnown) return;
    const { project_id: projectId } = turn.input;
    const shown = find(activeKey);
    const isFree = shown && isUnused(shown) && shown.projectId === projectId;
    const session = isFree ? shown : newChatSession(projectId);
    set({ sessions: [session, ...sessions.filter(({ key }) => key !== session.key)] });
    resumeTurn(session.key, turn, false);
  }

  const loadHistory = singleFlight(
    async (key: string, sessionId: string): Promise<void> => {
      if (find(key)?.historyError) change(key, { historyError: undefined, chatError: undefined });
      try {
        const history = await loadSessionHistory(sessionId);
        change(key, (session) => withHistory(session, history));
        const session = find(key);
        if (session) resume(session);
      } catch (failure) {
        change(key, {
          chatError: chatErrorMessage(failure),
          chatErrorDiagnostics: describeApiError(failure),
          historyError: failure,
        });
      }
    },
    (key) => key,
  );

  function switchSession(key: string): void {
    const session = find(key);
    if (!session) return;
    set({ activeKey: key });
    if (session.remoteSessionId && !session.historyLoaded)
      void loadHistory(key, session.remoteSessionId);
  }

  return {
    /** Shows a thread at once, and loads what was said in it. A failure stays in the thread. */
    switchSession,
    resumeFirstQuestion,

    /** Shows the thread with this id of the service, unless the user has gone on meanwhile. Answers whether it can. */
    async openRemoteSession(wanted: string, signal?: AbortSignal): Promise<boolean> {
      const sessionId = wanted.trim();
      if (!sessionId) return false;
      const known = findRemote(sessionId);
      if (known) {
        switchSession(known.key);
        return true;
      }
      const history = await loadSessionHistory(sessionId).catch(() => undefined);
      if (!history) return false;
      const listed = findRemote(sessionId);
      if (listed) {
        if (!listed.historyLoaded) {
          change(listed.key, (session) => withHistory(session, history));
          resume(find(listed.key)!);
        }
        if (!signal?.aborted) switchSession(listed.key);
        return true;
      }
      const first = { ...newChatSession(), key: sessionId, remoteSessionId: sessionId };
      const session = withHistory(first, history);
      const updatedAt = Date.parse(history.session?.updated_at ?? '') || Date.now();
      set({ sessions: [{ ...session, updatedAt }, ...get().sessions] });
      if (!signal?.aborted) switchSession(sessionId);
      resume(session);
      return true;
    },
  };
}
