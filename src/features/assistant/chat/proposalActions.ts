import type { JsonObject } from '@bufbuild/protobuf';
import { randomUuid } from '#base/random.ts';
import { publishScheduleChange } from '#features/schedules/scheduleChanges.ts';
import { isConnectorUnavailable, isQuotaError } from '#transport/failures/errors.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { chatApi, chatTurnsApi } from './api.ts';
import { executionModeOf } from './chatState.ts';
import { hasContent, incomingAnswer } from './turns/incomingAnswer.ts';
import { mergeProposal } from './merging.ts';
import type { ProfileChatToolProposal } from './records.ts';
import { activeThread } from './threads/threadLists.ts';
import type { Threads } from './threads/threads.ts';
import { type ChatMessageView, isAnswering, runningTurn } from './threads/thread.ts';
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

/** Creates the actions that load, approve and discard proposals. */
export function proposalActions(threads: Threads) {
  const { get, find, change, endTurn } = threads;

  const merge = (key: string, proposals: ProfileChatToolProposal[]) =>
    change(key, (thread) => ({
      proposals: proposals.reduce(mergeProposal, thread.proposals),
      updatedAt: Date.now(),
    }));

  /** Sets the status of a proposal, unless the service has already done so. */
  const settle = (
    key: string,
    id: string,
    status: ProfileChatToolProposal['status'],
    at?: string,
  ) =>
    change(key, ({ proposals }) => ({
      proposals: proposals.map((proposal) =>
        proposal.proposal_id === id
          ? {
              ...proposal,
              status: proposal.status === 'pending' ? status : proposal.status,
              resolved_at: proposal.resolved_at ?? at,
            }
          : proposal,
      ),
    }));

  async function refreshProposals(key: string): Promise<void> {
    const threadId = find(key)?.threadId;
    if (!threadId) return;
    const proposals = await chatApi.listProfileChatToolProposals(threadId).catch(() => []);
    merge(key, proposals);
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

      const turn = runningTurn({ proposalId });
      const { signal } = turn.control;
      change(key, { failure: undefined, turn, proposalError: undefined });
      const answer = incomingAnswer(threads, key, signal);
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
        answer.complete(result);
        const message = answer.current();
        if (!hasContent(message)) answer.remove();
        settle(key, proposalId, outcomeOf(decision, message), new Date().toISOString());
        merge(key, result.proposals);
        // Reload the appointments, because the approved action may have created one.
        publishScheduleChange({ type: 'invalidate' }, currentSessionGeneration());
        void refreshTodos();
        await refreshProposals(key);
      } catch (failure) {
        if (signal.aborted) {
          if (answer.current().text) answer.end();
          else answer.remove();
          settle(key, proposalId, decision === 'approve' ? 'executing' : 'discarded');
          return;
        }
        answer.remove();
        const chatFailure = chatFailureOf(failure);
        change(
          key,
          isConnectorUnavailable(failure) || isQuotaError(failure)
            ? { failure: chatFailure }
            : { proposalError: { ...chatFailure, proposalId } },
        );
        await refreshProposals(key);
      } finally {
        // Restore the state of the last question, because the proposal doesn't affect it.
        endTurn(key, turn, thread.turn);
      }
    },
  };
}
