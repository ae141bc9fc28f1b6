import '#unbuilt.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';

/** The user's voiceprints. */
export const useVoiceprintStore = createSessionStore(
  () => ({}),
  () => ({ load: (): Promise<void> => Promise.resolve() }),
);
