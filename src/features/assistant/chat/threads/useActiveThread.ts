import { useShallow } from 'zustand/react/shallow';
import { useChatStore } from '../chatStore.ts';
import { activeSession } from './sessionLists.ts';

/** The thread that the chat shows, without its messages: nobody who asks for it is drawn again while an answer streams. */
export const useActiveThread = () =>
  useChatStore(
    useShallow((state) => {
      const { key, remoteSessionId, projectId, title, archived, chatting, messages } =
        activeSession(state);
      const isEmpty = messages.length === 0;
      return { key, remoteSessionId, projectId, title, archived, chatting, isEmpty };
    }),
  );
