import { useCallback } from 'react';
import { usePolling } from '#ui/environment/usePolling.ts';
import { useChatStore } from '../chatStore.ts';
import { isAnswering } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';

const intervalMs = 3000;
const maxPolls = 60;

/**
 * Polls for the results of proposals that are being executed. Not needed during an answer, whose events contain the
 * results.
 */
export function useProposalRefresh(): void {
  const key = useChatStore((state) => {
    const thread = activeThread(state);
    const waits =
      !isAnswering(thread) && thread.proposals.some(({ status }) => status === 'executing');
    return waits ? thread.key : undefined;
  });
  const refresh = useCallback(() => useChatStore.getState().refreshProposals(key!), [key]);
  usePolling((polls) => (key && polls < maxPolls ? intervalMs : undefined), refresh);
}
