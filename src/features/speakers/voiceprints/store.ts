import { createFreshLoader } from '#base/freshLoader.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { voiceprintApi } from './api.ts';

interface VoiceprintState extends Loading {
  /** Null until the voiceprints have been loaded. */
  items: Voiceprint[] | null;
}

export const useVoiceprintStore = createSessionStore(
  (): VoiceprintState => ({ items: null, loading: false }),
  (set, get) => {
    const loader = createFreshLoader();
    const loadItems = singleFlight(() =>
      loadInto(set, async () => ({
        items: await loader.load(() => voiceprintApi.listVoiceprints()),
      })),
    );
    /** Replaces the voiceprint with this id, or removes it if `now` is empty. */
    function replace(featureId: string, now: Voiceprint[]): void {
      loader.repeatRunning();
      const others = get().items?.filter(({ feature_id }) => feature_id !== featureId);
      if (others) set({ items: [...now, ...others] });
    }

    return {
      load: async ({ force = false } = {}): Promise<void> => {
        if (force || !get().items) await loadItems();
      },
      /** Stores a new or changed voiceprint at the beginning of the list. */
      upsert: (voiceprint: Voiceprint): void => replace(voiceprint.feature_id, [voiceprint]),
      remove: (featureId: string): void => replace(featureId, []),
    };
  },
);
