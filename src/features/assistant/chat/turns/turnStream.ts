import { waitUnlessAborted } from '#base/abortable.ts';
import { randomUuid } from '#base/random.ts';
import { isConnectorUnavailable } from '#transport/failures/errors.ts';
import { chatApi, chatTurnsApi } from '../api.ts';
import { executionModeOf } from '../chatState.ts';
import { placeOf } from '../drafts/storedTexts.ts';
import type { ChatInput } from '../input.ts';
import type { RunningTurn } from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import { hasContent, incomingAnswer } from './incomingAnswer.ts';
import { chatFailureOf, isNonTerminalChatError } from './turnFailures.ts';
import { forgetTurn, rememberTurn } from './turnsUnderWay.ts';

/** Imports the profile store at its first use, to keep the first download small. */
const readProfile = async () =>
  (await import('#features/profile/profileStore.ts')).useProfileStore.getState();

/**
 * Must be called when a turn begins. Returns a function that is called after the answer. It waits until the service has
 * updated the profile, because the service may have learned something about the user.
 */
function learnFromTurn(): () => Promise<void> {
  const before = readProfile();
  return async () => {
    const { profile: profileBefore } = await before;
    const { profile, awaitNewProfile } = await readProfile();
    await awaitNewProfile((profileBefore ?? profile)?.profile_etag);
  };
}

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
  const { get, find, change, endTurn, setThreadId } = threads;

  /** Replaces the proposals of a thread with those that the service has stored. */
  async function readProposals(key: string, signal: AbortSignal): Promise<void> {
    const threadId = find(key)?.threadId;
    if (!threadId) return;
    const proposals = await chatApi.listProfileChatToolProposals(threadId).catch(() => undefined);
    if (proposals && !signal.aborted) change(key, { proposals, updatedAt: Date.now() });
  }

  const remember = ({ key, turn: { idempotencyKey }, input }: SentQuestion) =>
    rememberTurn(placeOf(find(key)!), { idempotencyKey, input });

  function markReceived(question: SentQuestion): void {
    question.isReceived = true;
    change(question.key, { unreceivedText: undefined });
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

  /** Ends a failed turn. If the service may still be working on the turn, a retry continues it with the same key. */
  function endFailed(question: SentQuestion, failure: unknown): void {
    const { key, turn, input } = question;
    const goesOn = isNonTerminalChatError(failure);
    if (!goesOn) forgetTurn(turn.idempotencyKey);
    // Connecting the missing service reloads the page, which then asks the question again. Store it with a new key,
    // because with the old one the service would repeat its error.
    if (isConnectorUnavailable(failure))
      remember({ ...question, turn: { ...turn, idempotencyKey: randomUuid() } });
    change(key, { failure: chatFailureOf(failure) });
    const idempotencyKey = goesOn ? turn.idempotencyKey : undefined;
    endTurn(key, turn, { state: 'failed', input, idempotencyKey });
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
      else endFailed(question, failure);
    }
  };
}
