import { createSessionStore } from '#transport/session/sessionStore.ts';

/** Work on threads that is not part of an answer. */
interface ThreadActivity {
  /** The keys of the threads that are being saved as moments. */
  exporting: Record<string, boolean>;
}

/** Stores the running work on threads, so that a page can show it again after the user has left and returned. */
export const useThreadActivity = createSessionStore(
  (): ThreadActivity => ({ exporting: {} }),
  () => ({}),
);
