import { isConnectorUnavailable, isNotFoundError } from '#transport/failures/errors.ts';
import { chatApi, chatSessionsApi, chatTurnsApi } from '../api.ts';
import { useDraftStore } from '../drafts.ts';
import type { ChatInput } from '../input.ts';
import type { ChatFailure } from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import { chatFailureOf } from './chatFailure.ts';
import { incomingAnswer, saysSomething } from './incomingAnswer.ts';
import type { RunningTurns } from './runningTurns.ts';
import { isNonTerminalChatError } from './turnFailures.ts';
import { forgetTurn, rememberTurn } from './turnsUnderWay.ts';

/** Gives what sends a question and writes the answer into its thread while it comes. */
export function turnStream(
  threads: Threads,
  running: RunningTurns,
  /** Taken when a turn begins, called when it has been answered. */
  beginLearning: () => () => void,
  /** The stop of the last turn that the service has not confirmed yet. */
  pendingStop: (key: string) => Promise<void> | undefined,
) {
  const { get, find, change, name, renew } = threads;

  /** Replaces what is known of the proposals of a thread by what the service says. */
  async function readProposals(key: string, signal: AbortSignal): Promise<void> {
    const remoteId = find(key)?.remoteId;
    if (!remoteId) return;
    const proposals = await chatApi.listProfileChatToolProposals(remoteId).catch(() => undefined);
    if (proposals && !signal.aborted) change(key, { proposals, updatedAt: Date.now() });
  }

  async function isDeleted(key: string): Promise<boolean> {
    const remoteId = find(key)?.remoteId;
    if (!remoteId) return false;
    return chatSessionsApi
      .getChatSessionMessages(remoteId, undefined, 1)
      .then(() => false, isNotFoundError);
  }

  return async function streamTurn(
    key: string,
    wanted: ChatInput,
    idempotencyKey: string,
  ): Promise<void> {
    const learn = beginLearning();
    const signal = running.begin(key, idempotencyKey);
    const answer = incomingAnswer(threads, key, signal);
    const { projectId } = find(key)!;
    const input = {
      ...wanted,
      execution_mode: wanted.execution_mode ?? get().executionMode,
      project_id: projectId ?? wanted.project_id,
    };
    const remember = (failure?: ChatFailure) =>
      rememberTurn({
        idempotencyKey,
        input,
        sessionId: find(key)?.remoteId,
        threadKey: key,
        failure,
      });
    /** The service has the question. */
    function forgetDraft(): void {
      const thread = find(key);
      if (thread) useDraftStore.getState().forgetSent(thread, input.display_text.trim());
    }
    let hasProposals = false;

    try {
      // The service takes no new turn before the last one has ended.
      await pendingStop(key);
      signal.throwIfAborted();
      remember();
      const result = await chatTurnsApi.chatWithProfileStream({
        ...answer.listeners,
        input,
        sessionId: find(key)?.remoteId,
        idempotencyKey,
        signal,
        onProposal(proposal) {
          hasProposals = true;
          answer.listeners.onProposal(proposal);
        },
        onSessionId(sessionId) {
          if (signal.aborted) return;
          name(key, sessionId);
          remember();
          forgetDraft();
        },
        onRetry: (chatRetryAttempt) => !signal.aborted && change(key, { chatRetryAttempt }),
      });
      signal.throwIfAborted();
      answer.complete(result);
      forgetDraft();
      result.proposals.forEach(answer.listeners.onProposal);
      if (result.session_id) name(key, result.session_id);
      forgetTurn(idempotencyKey);
      if (hasProposals || result.proposals.length > 0) await readProposals(key, signal);
      learn();
    } catch (failure) {
      const isKept = saysSomething(answer.current());
      if (isKept) answer.end(signal.aborted ? 'stopped' : 'failed');
      else answer.remove();
      const mayGoOn = !signal.aborted && isNonTerminalChatError(failure);
      // Whoever connects what is missing leaves the page, and wants the answer when they come back.
      if (mayGoOn) remember(chatFailureOf(failure));
      else if (!isConnectorUnavailable(failure)) forgetTurn(idempotencyKey);
      if (isKept || signal.aborted) forgetDraft();
      const isUnheard = !isKept && isNotFoundError(failure) && (await isDeleted(key));
      change(
        key,
        signal.aborted && !isUnheard
          ? { stoppedTurn: { input, messageId: isKept ? answer.id : undefined } }
          : {
              ...chatFailureOf(failure),
              failedQuestion: input.display_text,
              failedInput: input,
              failedIdempotencyKey: mayGoOn ? idempotencyKey : undefined,
            },
      );
      if (isUnheard) renew(key);
    } finally {
      if (running.end(key, signal)) change(key, { chatting: false, chatRetryAttempt: undefined });
    }
  };
}
