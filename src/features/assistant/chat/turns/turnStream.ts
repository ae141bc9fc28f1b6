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

/** So long lives no page that is being left. */
const leavingMs = 1000;

type Question = RunningTurn & { idempotencyKey: string };

/** A question on its way, and what comes of it. */
interface Asked {
  key: string;
  turn: Question;
  input: ChatInput;
  answer: ReturnType<typeof incomingAnswer>;
  /** The service has the question. */
  isHeard?: boolean;
}

/** Gives what sends a question and writes the answer into its thread while it comes. */
export function turnStream(
  threads: Threads,
  /** Taken when a turn begins, called when it has been answered. */
  beginLearning: () => () => void,
) {
  const { get, find, change, changeNext, endTurn, name, renew } = threads;

  /** Replaces what is known of the proposals of a thread by what the service says. */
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
    // The service takes no new turn before the last one has ended.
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

  /** Keeps what has come of the answer, and what the user needs to have the rest. */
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
    // Whoever connects what is missing leaves the page, and wants the answer when they come back. Under the same key
    // the service would only repeat its failure.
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
    // A page that is being left hears what one hears that lost its connection. Loaded again, only that goes on by itself.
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
