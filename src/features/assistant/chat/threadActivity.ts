import { createSessionStore } from '#transport/session/sessionStore.ts';

/** What is under way beside the answers, by the key of the thread. */
interface ThreadActivity {
  /** Threads that are being saved as moments. */
  exporting: Record<string, boolean>;
  /**
   * Under which the service may have saved a thread already, though its answer was lost. By the id of the thread and the
   * number of its messages.
   */
  exportKeys: Record<string, string>;
}

/** It goes on when the user leaves the page, and whoever comes back finds it. */
export const useThreadActivity = createSessionStore(
  (): ThreadActivity => ({ exporting: {}, exportKeys: {} }),
  () => ({}),
);
