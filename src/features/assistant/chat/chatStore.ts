import { createSessionStore } from '#transport/session/sessionStore.ts';
import { createChatSlice } from './chatSlice.ts';
import { firstChatState } from './chatState.ts';

/** Import the profile store at its first use, to keep the first download small. */
const readProfile = async () =>
  (await import('#features/profile/profileStore.ts')).useProfileStore.getState();

/**
 * Called when a turn begins. Returns a function that waits after the answer until the service has updated the profile.
 */
function beginLearning(): () => void {
  const before = readProfile();
  return async () => {
    const { profile: known } = await before;
    const { profile, awaitNewProfile } = await readProfile();
    await awaitNewProfile((known ?? profile)?.profile_etag);
  };
}

/** The threads with the assistant, and the actions on them. */
export const useChatStore = createSessionStore(firstChatState, (set, get, signal) =>
  createChatSlice(set, get, signal, beginLearning),
);
