/*
 * Keeps the organizer's conferences in a session store, filled by collecting pages of up to 100
 * records. Callers ask for a load before they read the list, and put in a changed record
 * afterwards without fetching everything again.
 */
import { createFreshLoader } from '#base/freshLoader.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { organizerApi } from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

interface OwnConferences extends Loading {
  /** Undefined before the first load. */
  items?: ConferenceRecord[];
}

/** The conferences that the user organizes. */
export const useOwnConferences = createSessionStore(
  (): OwnConferences => ({ loading: false }),
  (set, get) => {
    const loader = createFreshLoader();
    const loadItems = singleFlight(() =>
      loadInto(set, async () => ({
        items: await loader.load(() =>
          collectAllPages((page_token) =>
            organizerApi.listMyConferences({ limit: 100, page_token }),
          ),
        ),
      })),
    );
    return {
      load: async ({ force = false } = {}): Promise<void> => {
        // An empty list counts as loaded, so only a forced call fetches it again.
        if (force || !get().items) await loadItems();
      },
      /** Replaces a conference in the list after it has changed. */
      put(conference: ConferenceRecord): void {
        // A list that is still being fetched may hold the record as it was before the change.
        loader.repeatRunning();
        const { conference_id } = conference;
        const replace = (each: ConferenceRecord) =>
          each.conference_id === conference_id ? conference : each;
        // Before the first load the items stay undefined, so a later load still fetches them. A
        // conference that is not in the list is not added.
        set({ items: get().items?.map(replace) });
      },
    };
  },
);
