import '#base/unbuilt.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { momentsApi } from './api.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import type { MomentDetail } from './momentDetail.ts';
import type { Moment } from './records.ts';

interface MomentState {
  /** The timeline, newest first. */
  moments: Moment[];
  /** The titles of summaries by moment, for moments without a title of their own. */
  timelineAiTitles: Record<number, string>;
  loading: boolean;
  /** The message of the last failure to load. */
  error?: string;
  /** The moment that is open. */
  currentDetail?: MomentDetail;
}

/** The moments of the signed-in account. */
export const useMomentStore = createSessionStore(
  (): MomentState => ({
    moments: [],
    timelineAiTitles: {},
    loading: false,
    error: undefined,
    currentDetail: undefined,
  }),
  (set, get, guard) => ({
    /** Loads the first page of the timeline. A failure stays in the state. */
    loadMoments: sessionFlight(async () => {
      const isCurrent = guard();
      set({ loading: true, error: undefined });
      try {
        const { moments } = await momentsApi.listMoments();
        if (isCurrent()) set({ moments, loading: false });
      } catch (failure) {
        if (isCurrent()) set({ error: errorMessage(failure), loading: false });
      }
    }),
    async deleteMoment(id: number): Promise<void> {
      const isCurrent = guard();
      await momentsApi.deleteMoment(id);
      if (isCurrent()) set({ moments: get().moments.filter((moment) => moment.id !== id) });
    },
  }),
);
