import { waitUnlessAborted } from '#base/abortable.ts';
import { randomUuid } from '#base/random.ts';
import {
  isConnectorUnavailable,
  isNetworkFailure,
  isNotFoundError,
} from '#transport/failures/errors.ts';
import { chatApi, chatSessionsApi, chatTurnsApi } from '../api.ts';
import { executionModeOf } from '../chatState.ts';
import { placeOf } from '../drafts/savedDrafts.ts';
import { announceSent } from '../drafts/sentQuestions.ts';
import type { ChatInput } from '../input.ts';
import { withQuestionId, type ChatFailure, type RunningTurn } from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import { hasContent, incomingAnswer } from './incomingAnswer.ts';
import { learnFromTurn } from './learnFromTurn.ts';
import { chatFailureOf, isNonTerminalChatError } from './turnFailures.ts';
import { forgetTurn, rememberTurn } from './turnsUnderWay.ts';

/** How long to wait after a lost connection, to find out whether the page is being closed. */
const leavingMs = 1000;

type QuestionTurn = RunningTurn & { idempotencyKey: string };

/** A question that was sent, with its turn and its answer. */
interface SentQuestion {
  key: string;
  turn: QuestionTurn;
  input: ChatInput;
  answer: ReturnType<typeof incomingAnswer>;
  /** Set when the service has received the question. */
  isReceived?: boolean;
}

/** Returns a function that sends a question and streams the answer into its thread. */
export function turnStream(threads: Threads) {
  const { get, find, change, endTurn, setThreadId, renew } = threads;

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

  const remember = ({ key, turn, input }: SentQuestion, failure?: ChatFailure) =>
    rememberTurn({
      idempotencyKey: turn.idempotencyKey,
      input,
      sessionId: find(key)?.threadId,
      threadKey: key,
      failure,
    });

  function markReceived(question: SentQuestion): void {
    question.isReceived = true;
    const thread = find(question.key);
    change(question.key, { unreceivedText: undefined });
    if (thread?.unreceivedText)
      announceSent({ text: thread.unreceivedText, place: placeOf(thread) });
  }

  async function streamAnswer(question: SentQuestion): Promise<void> {
    const { key, turn, input, answer } = question;
    const { signal } = turn.control;
    // The service accepts no new turn before the last one has ended.
    await waitUnlessAborted(Promise.resolve(find(key)?.stopping), signal);
    remember(question);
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
        // The first question of a thread was stored as the draft of a new thread, so do this before the id is set.
        markReceived(question);
        setThreadId(key, sessionId);
        remember(question);
      },
      onRetry: answer.onRetry,
    });
    signal.throwIfAborted();
    answer.complete(result);
    markReceived(question);
    result.proposals.forEach(answer.listeners.onProposal);
    if (result.session_id) setThreadId(key, result.session_id);
    forgetTurn(turn.idempotencyKey);
    if (hasProposals || result.proposals.length > 0) await readProposals(key, signal);
  }

  /** Ends a partial answer and keeps its text. Removes an empty one. */
  function endAnswer(question: SentQuestion): void {
    const { answer, turn } = question;
    if (!hasContent(answer.current())) return answer.remove();
    answer.end(turn.control.signal.aborted ? 'stopped' : 'failed');
    markReceived(question);
  }

  /** Ends a turn that the user has stopped. */
  function endStopped({ key, turn, input, isReceived }: SentQuestion): void {
    forgetTurn(turn.idempotencyKey);
    endTurn(key, turn, { state: isReceived ? 'stopped' : 'unsent', input });
  }

  /** Ends a turn on which the service may still be working. A retry continues it with the same key. */
  function endInterrupted(question: SentQuestion, failure: unknown): void {
    const { key, turn, input } = question;
    const { idempotencyKey } = turn;
    const failed = { state: 'failed', input, idempotencyKey } as const;
    const chatFailure = chatFailureOf(failure);
    change(key, { failure: chatFailure });
    endTurn(key, turn, failed);
    if (!isNetworkFailure(failure)) return remember(question, chatFailure);
    // Closing or reloading the page also breaks the connection, and the turn must then resume by itself. So store the
    // failure only if the page is still open after a while.
    setTimeout(() => {
      if (find(key)?.turn === failed) remember(question, chatFailure);
    }, leavingMs);
  }

  /** Ends a turn that the service has refused. A retry sends the question again with a new key. */
  async function endRefused(question: SentQuestion, failure: unknown): Promise<void> {
    const { key, turn, input } = question;
    forgetTurn(turn.idempotencyKey);
    // Connecting the missing service reloads the page, which then sends the stored question again. Store it with a new
    // key, because with the old one the service would repeat its error.
    if (isConnectorUnavailable(failure)) {
      const idempotencyKey = randomUuid();
      change(key, ({ messages }) => ({ messages: withQuestionId(messages, idempotencyKey) }));
      remember({ ...question, turn: { ...turn, idempotencyKey } });
    }
    const isGone = isNotFoundError(failure) && (await isDeleted(key));
    // The user may have stopped the turn during the last request.
    if (turn.control.signal.aborted && !isGone) return endStopped(question);
    change(key, { failure: chatFailureOf(failure) });
    endTurn(key, turn, { state: 'failed', input });
    if (isGone) renew(key);
  }

  return async function streamTurn(
    key: string,
    wanted: ChatInput,
    turn: QuestionTurn,
  ): Promise<void> {
    // The service may learn something about the user from this turn, and then change the user's profile.
    const loadNewProfile = learnFromTurn();
    const input = {
      ...wanted,
      execution_mode: wanted.execution_mode ?? executionModeOf(get()),
      project_id: find(key)!.projectId ?? wanted.project_id,
    };
    const answer = incomingAnswer(threads, key, turn.control.signal);
    const question = { key, turn, input, answer };
    try {
      await streamAnswer(question);
      endTurn(key, turn);
      void loadNewProfile();
    } catch (failure) {
      endAnswer(question);
      if (turn.control.signal.aborted) endStopped(question);
      else if (isNonTerminalChatError(failure)) endInterrupted(question, failure);
      else await endRefused(question, failure);
    }
  };
}
