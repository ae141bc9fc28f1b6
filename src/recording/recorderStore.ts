import '#unbuilt.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';

/** The recording on this device. */
export const useRecorderStore = createSessionStore(
  () => ({
    recording: false,
    starting: false,
    stopping: false,
    saving: false,
    localCommitPending: false,
    /** On a phone, the user left the live view for another page. */
    minimized: false,
  }),
  (set) => ({
    returnToLive: () => set({ minimized: false }),
  }),
);
