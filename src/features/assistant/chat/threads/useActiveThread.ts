import { useShallow } from 'zustand/react/shallow';
import { useChatStore } from '../chatStore.ts';
import { activeThread } from './threadLists.ts';

/** The thread that the chat shows, without its messages: nobody who asks for it is drawn again while an answer streams. */
export const useActiveThread = () =>
  useChatStore(
    useShallow((state) => {
      const { key, remoteId, projectId, title, archived, chatting, messages } = activeThread(state);
      const isEmpty = messages.length === 0;
      return { key, remoteId, projectId, title, archived, chatting, isEmpty };
    }),
  );
