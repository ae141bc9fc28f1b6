import { createSessionStore } from '#transport/session/sessionStore.ts';

/** What is under way beside the answers, by the key of the thread. */
interface ThreadActivity {
  /** Threads that are being saved as moments. */
  exporting: Record<string, boolean>;
}

/** It goes on when the user leaves the page, and whoever comes back finds it. */
export const useThreadActivity = createSessionStore(
  (): ThreadActivity => ({ exporting: {} }),
  () => ({}),
);
