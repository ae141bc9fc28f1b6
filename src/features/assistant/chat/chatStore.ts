import { createSessionStore } from '#transport/session/sessionStore.ts';
import { createChatSlice } from './chatSlice.ts';
import { firstChatState } from './chatState.ts';

/** The profile store isn't part of the first download, so import it at its first use. */
const readProfile = async () =>
  (await import('#features/profile/profileStore.ts')).useProfileStore.getState();

/**
 * Called when a turn begins. The returned function is called after the answer, and waits until the profile contains
 * what the service has learned from the turn.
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
