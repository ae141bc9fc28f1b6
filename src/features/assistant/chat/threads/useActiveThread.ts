import { useShallow } from 'zustand/react/shallow';
import { useChatStore } from '../chatStore.ts';
import { isAnswering } from './thread.ts';
import { activeThread } from './threadLists.ts';

/**
 * Returns the active thread without its messages, so that components don't render again with every piece of an answer.
 */
export const useActiveThread = () =>
  useChatStore(
    useShallow((state) => {
      const thread = activeThread(state);
      const { key, threadId, projectId, title, archived, messages } = thread;
      const isEmpty = messages.length === 0;
      const answering = isAnswering(thread);
      const preparing = thread.preparing !== undefined;
      return { key, threadId, projectId, title, archived, answering, preparing, isEmpty };
    }),
  );
