import { type Loading, loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { voiceprintApi } from './api.ts';
import type { Voiceprint } from '#records/speakers/voiceprint.ts';

interface VoiceprintState extends Loading {
  /** Null before the first load. */
  items: Voiceprint[] | null;
}

/** The user's voiceprints. */
export const useVoiceprintStore = createSessionStore(
  (): VoiceprintState => ({ items: null, loading: false }),
  (set, get) => {
    const loadItems = singleFlight(() =>
      loadInto(set, async () => ({ items: await voiceprintApi.listVoiceprints() })),
    );
    const without = (featureId: string) =>
      get().items?.filter(({ feature_id }) => feature_id !== featureId);

    return {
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
