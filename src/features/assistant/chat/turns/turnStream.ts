import { waitUnlessAborted } from '#base/abortable.ts';
import { randomUuid } from '#base/random.ts';
import {
  isConnectorUnavailable,
  isNetworkFailure,
  isNotFoundError,
} from '#transport/failures/errors.ts';
import { chatApi, chatSessionsApi, chatTurnsApi } from '../api.ts';
import { executionModeOf } from '../chatState.ts';
import type { ChatInput } from '../input.ts';
import { askedAs, type ChatFailure, type RunningTurn } from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import { incomingAnswer, saysSomething } from './incomingAnswer.ts';
import { chatFailureOf, isNonTerminalChatError } from './turnFailures.ts';
import { forgetTurn, rememberTurn } from './turnsUnderWay.ts';

/** A page that is being closed doesn't live this long. */
const leavingMs = 1000;

type Question = RunningTurn & { idempotencyKey: string };

/** A question that was sent, with its turn and its answer. */
interface Asked {
  key: string;
  turn: Question;
  input: ChatInput;
  answer: ReturnType<typeof incomingAnswer>;
  /** Set when the service has received the question. */
  isHeard?: boolean;
}

/** Returns a function that sends a question and streams the answer into its thread. */
export function turnStream(
  threads: Threads,
  /** Called when a turn begins. Returns a function to call after the turn has been answered. */
  beginLearning: () => () => void,
) {
  const { get, find, change, changeNext, endTurn, name, renew } = threads;

  /** Replaces the proposals of a thread with those that the service has stored. */
  async function readProposals(key: string, signal: AbortSignal): Promise<void> {
    const threadId = find(key)?.threadId;
    if (!threadId) return;
    const proposals = await chatApi.listProfileChatToolProposals(threadId).catch(() => undefined);
    if (proposals && !signal.aborted) change(key, { proposals, updatedAt: Date.now() });
  }

  async function isDeleted(key: string): Promise<boolean> {
    const threadId = find(key)?.threadId;
    if (!threadId) return false;
    return chatSessionsApi
      .getChatSessionMessages(threadId, undefined, 1)
      .then(() => false, isNotFoundError);
  }

  const remember = ({ key, turn, input }: Asked, failure?: ChatFailure) =>
    rememberTurn({
      idempotencyKey: turn.idempotencyKey,
      input,
      sessionId: find(key)?.threadId,
      threadKey: key,
      failure,
    });

  function hear(asked: Asked): void {
    asked.isHeard = true;
    changeNext(asked.key, { sent: undefined });
  }

  async function follow(asked: Asked): Promise<void> {
    const { key, turn, input, answer } = asked;
    const { signal } = turn.control;
    // The service accepts no new turn before the last one has ended.
    await waitUnlessAborted(Promise.resolve(find(key)?.stopping), signal);
    remember(asked);
    let hasProposals = false;
    const result = await chatTurnsApi.chatWithProfileStream({
      ...answer.listeners,
      input,
      sessionId: find(key)?.threadId,
      idempotencyKey: turn.idempotencyKey,
      signal,
      onProposal(proposal) {
        hasProposals = true;
        answer.listeners.onProposal(proposal);
      },
      onSessionId(sessionId) {
        if (signal.aborted) return;
        name(key, sessionId);
        remember(asked);
        hear(asked);
      },
      onRetry: answer.onRetry,
    });
    signal.throwIfAborted();
    answer.complete(result);
    hear(asked);
    result.proposals.forEach(answer.listeners.onProposal);
    if (result.session_id) name(key, result.session_id);
    forgetTurn(turn.idempotencyKey);
    if (hasProposals || result.proposals.length > 0) await readProposals(key, signal);
  }

  /**
   * Ends a turn that failed or was stopped. Keeps the partial answer, and what is needed to continue or retry the turn.
   */
  async function breakOff(asked: Asked, failure: unknown): Promise<void> {
    const { key, turn, input, answer } = asked;
    const { signal } = turn.control;
    const isKept = saysSomething(answer.current());
    if (isKept) answer.end(signal.aborted ? 'stopped' : 'failed');
    else answer.remove();
    if (isKept) hear(asked);

    const idempotencyKey =
      !signal.aborted && isNonTerminalChatError(failure) ? turn.idempotencyKey : undefined;
    const isCutOff = idempotencyKey !== undefined && isNetworkFailure(failure);
    const told = chatFailureOf(failure);
    if (!idempotencyKey) forgetTurn(turn.idempotencyKey);
    else if (!isCutOff) remember(asked, told);
    // The user leaves the page to connect the missing service, and expects the answer after coming back. So store the
    // question under a new key. With the old one, the service would repeat its error.
    if (isConnectorUnavailable(failure)) {
      const nextKey = randomUuid();
      change(key, ({ messages }) => ({ messages: askedAs(messages, nextKey) }));
      remember({ ...asked, turn: { ...turn, idempotencyKey: nextKey } });
    }

    const isGone = isNotFoundError(failure) && (await isDeleted(key));
    if (signal.aborted && !isGone) {
      const messageId = isKept ? answer.id : undefined;
      endTurn(
        key,
        turn,
        asked.isHeard ? { state: 'stopped', input, messageId } : { state: 'unsent', input },
      );
      return;
    }
    const failed = { state: 'failed', input, idempotencyKey } as const;
    change(key, { failure: told });
    endTurn(key, turn, failed);
    if (isGone) renew(key);
    // When a page is closed, its requests fail as if the network was down. Such a turn is resumed after a reload, so
    // store the failure only if the page is still open after a while.
    const noteFailure = () => {
      if (find(key)?.turn === failed) remember(asked, told);
    };
    if (isCutOff) setTimeout(noteFailure, leavingMs);
  }

  return async function streamTurn(key: string, wanted: ChatInput, turn: Question): Promise<void> {
    const learn = beginLearning();
    const input = {
      ...wanted,
      execution_mode: wanted.execution_mode ?? executionModeOf(get()),
      project_id: find(key)!.projectId ?? wanted.project_id,
    };
    const answer = incomingAnswer(threads, key, turn.control.signal);
    const asked = { key, turn, input, answer };
    try {
      await follow(asked);
      endTurn(key, turn);
      learn();
    } catch (failure) {
      await breakOff(asked, failure);
    }
  };
}
