import '#unbuilt.ts';
import { createChatSlice, firstChatState } from '#assistant/chat/chatSlice.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';

/** The user's profile and the threads with the assistant. */
export const useProfileStore = createSessionStore(firstChatState, createChatSlice);
