import type { JsonObject } from '@bufbuild/protobuf';
import { randomUuid } from '#base/random.ts';
import { publishScheduleChange } from '#features/schedules/scheduleChanges.ts';
import { isConnectorUnavailable, isQuotaError } from '#transport/failures/errors.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { chatApi, chatTurnsApi } from './api.ts';
import { executionModeOf } from './chatState.ts';
import { mergeProposal } from './merging.ts';
import type { ProfileChatToolProposal } from './records.ts';
import { type ChatMessageView, isAnswering, runningTurn } from './threads/thread.ts';
import { activeThread } from './threads/threadLists.ts';
import type { Threads } from './threads/threads.ts';
import { hasContent, incomingAnswer } from './turns/incomingAnswer.ts';
import type { ChatTurnResult } from './turns/turnEvents.ts';
import { chatFailureOf } from './turns/turnFailures.ts';

type Decision = 'approve' | 'discard';

async function refreshTodos(): Promise<void> {
  const { usePersonalizationStore } =
    await import('#features/personal/store/personalizationStore.ts');
  await usePersonalizationStore.getState().refreshTodos();
}

/**
 * Returns the new status of a proposal after the user's decision. Used if the service still reports the proposal as
 * pending.
 */
function outcomeOf(decision: Decision, { toolCalls = [] }: ChatMessageView) {
  if (decision === 'discard') return 'discarded';
  return toolCalls.some(({ status }) => status === 'failed') ? 'failed' : 'executed';
}

/** A decision of the user on a proposal, and the assistant's answer to it. */
interface Resolution {
  key: string;
  proposalId: string;
  decision: Decision;
  answer: ReturnType<typeof incomingAnswer>;
}

/** Creates the actions that load, approve and discard proposals. */
export function proposalActions(threads: Threads) {
  const { get, find, change, endTurn } = threads;

  const mergeProposals = (key: string, proposals: ProfileChatToolProposal[]) =>
    change(key, (thread) => ({
      proposals: proposals.reduce(mergeProposal, thread.proposals),
      updatedAt: Date.now(),
    }));

  /** Sets the status of a proposal, unless the service has already done so. */
  const setStatus = (
    { key, proposalId }: Resolution,
    status: ProfileChatToolProposal['status'],
    resolvedAt?: string,
  ) =>
    change(key, ({ proposals }) => ({
      proposals: proposals.map((proposal) =>
        proposal.proposal_id === proposalId
          ? {
              ...proposal,
              status: proposal.status === 'pending' ? status : proposal.status,
              resolved_at: proposal.resolved_at ?? resolvedAt,
            }
          : proposal,
      ),
    }));

  async function refreshProposals(key: string): Promise<void> {
    const threadId = find(key)?.threadId;
    if (!threadId) return;
    const proposals = await chatApi.listProfileChatToolProposals(threadId).catch(() => []);
    mergeProposals(key, proposals);
  }

  async function endAnswered(resolution: Resolution, result: ChatTurnResult): Promise<void> {
    const { key, decision, answer } = resolution;
    answer.complete(result);
    const message = answer.current();
    if (!hasContent(message)) answer.remove();
    setStatus(resolution, outcomeOf(decision, message), new Date().toISOString());
    mergeProposals(key, result.proposals);
    // Reload the appointments, because the approved action may have created one.
    publishScheduleChange({ type: 'invalidate' }, currentSessionGeneration());
    void refreshTodos();
    await refreshProposals(key);
  }

  /** Ends an answer that the user has stopped. The service carries out the decision nevertheless. */
  function endStopped(resolution: Resolution): void {
    const { decision, answer } = resolution;
    if (answer.current().text) answer.end();
    else answer.remove();
    setStatus(resolution, decision === 'approve' ? 'executing' : 'discarded');
  }

  async function endFailed({ key, proposalId, answer }: Resolution, failure: unknown) {
    answer.remove();
    const chatFailure = chatFailureOf(failure);
    const concernsThread = isConnectorUnavailable(failure) || isQuotaError(failure);
    change(
      key,
      concernsThread ? { failure: chatFailure } : { proposalError: { ...chatFailure, proposalId } },
    );
    await refreshProposals(key);
  }

  return {
    /** Loads the current state of the proposals. Ignores failures. */
    refreshProposals,

    dismissProposalError: (): void => change(activeThread(get()).key, { proposalError: undefined }),

    /** Approves or discards a proposal of the active thread, and streams the assistant's answer. */
    async resolveProposal(
      proposalId: string,
      decision: Decision,
      chosenArguments?: JsonObject,
    ): Promise<void> {
      const thread = activeThread(get());
      const { key, threadId, proposals } = thread;
      const proposal = proposals.find(({ proposal_id }) => proposal_id === proposalId);
      if (proposal?.status !== 'pending' || !threadId || isAnswering(thread)) return;

      const turn = runningTurn({ proposalId, discards: decision === 'discard' });
      const { signal } = turn.control;
      change(key, { failure: undefined, turn, proposalError: undefined });
      const answer = incomingAnswer(threads, key, signal);
      const resolution = { key, proposalId, decision, answer };
      try {
        const result = await chatTurnsApi.resolveProfileChatToolProposal({
          ...answer.listeners,
          proposalId,
          sessionId: threadId,
          decision,
          arguments: decision === 'approve' ? chosenArguments : undefined,
          executionMode: executionModeOf(get()),
          idempotencyKey: randomUuid(),
          signal,
        });
        signal.throwIfAborted();
        await endAnswered(resolution, result);
      } catch (failure) {
        if (signal.aborted) endStopped(resolution);
        else await endFailed(resolution, failure);
      } finally {
        // Restore the state of the last question, because the proposal doesn't affect it.
        endTurn(key, turn, thread.turn);
      }
    },
  };
}
