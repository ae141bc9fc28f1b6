import { createSessionStore } from '#transport/session/sessionStore.ts';

/** Work on threads that is not part of an answer. */
interface ThreadActivity {
  /** The keys of the threads that are being saved as moments. */
  exporting: Record<string, boolean>;
}

/**
 * This state is in a store, because saving continues when the user leaves the page, and the page must show it again
 * later.
 */
export const useThreadActivity = createSessionStore(
  (): ThreadActivity => ({ exporting: {} }),
  () => ({}),
);
