import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** What the service suggests to the user. */
export const usePersonalizationStore = createSessionStore(
  () => ({}),
  () => ({
    loadSuggestions: () => Promise.resolve(),
    startSuggestionEvents: () => undefined,
    stopSuggestionEvents: () => undefined,
  }),
);
