import '#base/unbuilt.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { momentsApi } from './api.ts';
import type { MomentDetail } from './momentDetail.ts';
import type { Moment } from './records.ts';

interface MomentState extends Loading {
  /** The timeline, newest first. */
  moments: Moment[];
  /** The titles of summaries by moment, for moments without a title of their own. */
  timelineAiTitles: Record<number, string>;
  /** The moment that is open. */
  currentDetail?: MomentDetail;
}

/** The moments of the signed-in account. */
export const useMomentStore = createSessionStore(
  (): MomentState => ({ moments: [], timelineAiTitles: {}, loading: false }),
  (set, get) => ({
    /** Loads the first page of the timeline. */
    loadMoments: singleFlight(() =>
      loadInto(set, async () => ({ moments: (await momentsApi.listMoments()).moments })),
    ),
    async deleteMoment(id: number): Promise<void> {
      await momentsApi.deleteMoment(id);
      set({ moments: get().moments.filter((moment) => moment.id !== id) });
    },
  }),
);
