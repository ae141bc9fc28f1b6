/*
 * Joins the profile and the chat in one session store, so that a chat turn can start the wait for
 * a new profile.
 */
import { createProfileSlice, firstProfileState } from '#features/profile/profileSlice.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { createChatSlice } from './chatSlice.ts';
import { firstChatState } from './chatState.ts';

/** The user's profile and the threads with the assistant. */
export const useProfileStore = createSessionStore(
  () => ({ ...firstProfileState(), ...firstChatState() }),
  (set, get, signal) => {
    const profile = createProfileSlice(set, get, signal);
    const learnFromTurn = (etag?: string) =>
      void profile.awaitNewProfile(etag ?? get().profile?.profile_etag);
    const chat = createChatSlice(set, get, signal, () => {
      // Remembers the etag at the first call, so that the later wait compares with the profile of
      // that moment.
      const etag = get().profile?.profile_etag;
      return () => learnFromTurn(etag);
    });
    return { ...profile, ...chat };
  },
);
