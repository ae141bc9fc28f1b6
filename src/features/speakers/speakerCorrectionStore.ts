import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** The speaker corrections that are under way. */
export const useSpeakerCorrectionStore = createSessionStore(
  () => ({}),
  () => ({
    /** Takes up what the signed-in user left unfinished. */
    activate: () => undefined,
  }),
);
