import { errorMessage } from '#transport/failures/errorInfo.ts';
import { voiceprintApi } from './api.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import type { Voiceprint } from './records.ts';

interface VoiceprintState {
  /** Null before the first load; kept while they are loaded again. */
  items: Voiceprint[] | null;
  loading: boolean;
  /** For the user: why the last load failed. */
  error: string | null;
  errorCause?: unknown;
}

/** The user's voiceprints. */
export const useVoiceprintStore = createSessionStore(
  (): VoiceprintState => ({ items: null, loading: false, error: null, errorCause: undefined }),
  (set, get, guard) => {
    const loadItems = sessionFlight(async (): Promise<void> => {
      const isSameSession = guard();
      set({ loading: true, error: null, errorCause: undefined });
      try {
        const items = await voiceprintApi.listVoiceprints();
        if (isSameSession()) set({ items, loading: false });
      } catch (failure) {
        if (isSameSession())
          set({ loading: false, error: errorMessage(failure), errorCause: failure });
      }
    });
    const without = (featureId: string) =>
      get().items?.filter(({ feature_id }) => feature_id !== featureId);

    return {
      /** A failure stays in the state. */
      load: async ({ force = false } = {}): Promise<void> => {
        if (force || !get().items) await loadItems();
      },
      /** Puts a new or changed voiceprint first. Before the first load there is no list to put it into. */
      upsert(voiceprint: Voiceprint) {
        const others = without(voiceprint.feature_id);
        if (others) set({ items: [voiceprint, ...others] });
      },
      remove: (featureId: string) => set({ items: without(featureId) ?? null }),
    };
  },
);
