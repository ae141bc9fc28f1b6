import '#unbuilt.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';

/** The moments of the signed-in account. */
export const useMomentStore = createSessionStore(
  () => ({}),
  () => ({
    /** Loads the first page of the timeline. */
    loadMoments: (): Promise<void> => Promise.resolve(),
  }),
);
