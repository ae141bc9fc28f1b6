import '#base/unbuilt.ts';
import { createChatSlice, firstChatState } from './chatSlice.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** The user's profile and the threads with the assistant. */
export const useProfileStore = createSessionStore(firstChatState, createChatSlice);
