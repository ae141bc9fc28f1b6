import { createSessionStore } from '#transport/session/sessionStore.ts';

/** What is under way beside the answers, by the key of the thread. */
interface ThreadActivity {
  /** Turns that are being made ready, each with what stops it. */
  preparing: Record<string, AbortController>;
  /** Threads that are being saved as moments. */
  exporting: Record<string, boolean>;
  /** Under which the service may have saved a thread already, though its answer was lost. By the id of the thread. */
  exportKeys: Record<string, string>;
}

/** It goes on when the user leaves the page, and whoever comes back finds it. */
export const useThreadActivity = createSessionStore(
  (): ThreadActivity => ({ preparing: {}, exporting: {}, exportKeys: {} }),
  (_, get, signal) => {
    signal.addEventListener('abort', () =>
      Object.values(get().preparing).forEach((turn) => turn.abort()),
    );
    return {};
  },
);
