import { createSessionStore } from '#transport/session/sessionStore.ts';

/** Work on threads that is not part of an answer. */
interface ThreadActivity {
  /** The keys of the threads that are being saved as moments. */
  exporting: Record<string, boolean>;
}

/** Saving continues when the user leaves the page. The state is in a store, so that the page shows it again later. */
export const useThreadActivity = createSessionStore(
  (): ThreadActivity => ({ exporting: {} }),
  () => ({}),
);
