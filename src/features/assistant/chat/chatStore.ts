import { useProfileStore } from '#features/profile/profileStore.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { createChatSlice } from './chatSlice.ts';
import { firstChatState } from './chatState.ts';

const profileEtag = () => useProfileStore.getState().profile?.profile_etag;

/** What the service learns from a turn stands in the profile some time later. */
function beginLearning(): () => void {
  const etag = profileEtag();
  return () => void useProfileStore.getState().awaitNewProfile(etag ?? profileEtag());
}

/** The threads with the assistant, and what can be done with them. */
export const useChatStore = createSessionStore(firstChatState, (set, get, signal) =>
  createChatSlice(set, get, signal, beginLearning),
);
