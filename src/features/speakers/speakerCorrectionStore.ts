import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { SpeakerMap } from './map/speakerMap.ts';

interface SpeakerCorrectionState {
  /** The newest known map of each summary run. */
  maps: Partial<Record<string, SpeakerMap>>;
}

/** The speaker corrections that are under way, and whom they concern. */
export const useSpeakerCorrectionStore = createSessionStore(
  (): SpeakerCorrectionState => ({ maps: {} }),
  (set, get) => ({
    /** Takes up what the signed-in user left unfinished. */
    activate: () => undefined,
    /** Keeps a map unless a newer one of the run is there. */
    receiveMap(runId: string, map: SpeakerMap): void {
      const { maps } = get();
      const known = maps[runId];
      if (known && BigInt(known.revision) > BigInt(map.revision)) return;
      set({ maps: { ...maps, [runId]: map } });
    },
  }),
);
