import { createSessionStore } from '#transport/session/sessionStore.ts';
import { createChatSlice } from './chatSlice.ts';
import { firstChatState } from './chatState.ts';

/** The frame brings it once its first page can be used. */
const readProfile = async () =>
  (await import('#features/profile/profileStore.ts')).useProfileStore.getState();

/** What the service learns from a turn stands in the profile some time later. */
function beginLearning(): () => void {
  const before = readProfile();
  return async () => {
    const { profile: known } = await before;
    const { profile, awaitNewProfile } = await readProfile();
    await awaitNewProfile((known ?? profile)?.profile_etag);
  };
}

/** The threads with the assistant, and what can be done with them. */
export const useChatStore = createSessionStore(firstChatState, (set, get, signal) =>
  createChatSlice(set, get, signal, beginLearning),
);
