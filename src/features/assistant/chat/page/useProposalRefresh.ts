import { useEffect } from 'react';
import { useChatStore } from '../chatStore.ts';
import { isAnswering } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';

const every = 3000;
const atMost = 60;

/** Asks again for proposals that are carried out without an answer that would tell of their end. */
export function useProposalRefresh(): void {
  const key = useChatStore((state) => {
    const thread = activeThread(state);
    const waits =
      !isAnswering(thread) && thread.proposals.some(({ status }) => status === 'executing');
    return waits ? thread.key : undefined;
  });
  useEffect(() => {
    if (key === undefined) return undefined;
    let times = 0;
    const timer = setInterval(() => {
      times += 1;
      if (times === atMost) clearInterval(timer);
      void useChatStore.getState().refreshProposals(key);
    }, every);
    return () => clearInterval(timer);
  }, [key]);
}
