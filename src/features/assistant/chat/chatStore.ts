import { createSessionStore } from '#transport/session/sessionStore.ts';
import { createChatSlice } from './chatSlice.ts';
import { firstChatState } from './chatState.ts';

/** The threads with the assistant, and the actions on them. */
export const useChatStore = createSessionStore(firstChatState, createChatSlice);
