import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** The recordings on this device that wait for their upload. */
export const useRecordingUploadJobStore = createSessionStore(
  () => ({}),
  () => ({
    /** Takes up the user's recordings that an earlier start left in the desktop shell's store. */
    hydrate: async (_userId: string): Promise<void> => undefined,
  }),
);
