import { singleFlight } from '#base/singleFlight.ts';
import { activeRecordingsApi } from '#features/recorder/activeRecordings/api.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { momentsApi } from '#records/moments/api.ts';
import type { Moment } from '#records/moments/moment.ts';
import type { MomentStoreAccess } from './access.ts';
import { aiTitles } from './aiTitles.ts';
import { keepPreview } from './takeDetail.ts';

export const MOMENTS_PAGE_SIZE = 50;

/** What the service lists may be older than what is known: a summary that is there stays there. */
function mergeListedMoments(listed: Moment[], current: Moment[]): Moment[] {
  const known = new Map(current.map((moment) => [moment.id, moment]));
  return listed.map((moment) => {
    const before = known.get(moment.id);
    const wasDone = before?.status === 'done' && moment.status === 'processing';
    const isDone = wasDone || Boolean(moment.summary?.trim());
    return keepPreview(isDone ? { ...moment, status: 'done' } : moment, before);
  });
}

/** The timeline, page by page. */
export function momentLists(store: MomentStoreAccess) {
  const { get, set, work } = store;
  const { loadRowTitles, loadActivityMomentTitles } = aiTitles(store);
  let firstPages = 0;

  async function loadRecordingRuns(): Promise<void> {
    const page = firstPages;
    const sessions = await activeRecordingsApi.listActiveRecordingSessions();
    if (page !== firstPages) return;
    const runs = sessions.map(({ moment, summary_run }) => [moment.id, summary_run]);
    set({ recordingRuns: Object.fromEntries(runs) });
  }

  return {
    loadActivityMomentTitles,

    /** Reads the first page. What went wrong stands in the state. */
    loadMoments: singleFlight(async () => {
      firstPages += 1;
      set({ loading: true, error: undefined, listLoadError: undefined, loadMoreError: undefined });
      loadRecordingRuns().catch(() => {});
      const known = new Set(get().moments.map(({ id }) => id));
      try {
        const { moments, has_more } = await momentsApi.listMoments({ limit: MOMENTS_PAGE_SIZE });
        const listed = new Set(moments.map(({ id }) => id));
        set((state) => {
          // The service may have read its list before these were made.
          const made = state.moments.filter(({ id }) => !known.has(id) && !listed.has(id));
          return {
            moments: [...made, ...mergeListedMoments(moments, state.moments)],
            hasMoreMoments: has_more,
          };
        });
        loadRowTitles(get().moments);
      } catch (failure) {
        set({ error: errorMessage(failure), listLoadError: failure });
      }
      set({ loading: false });
    }),

    /** Reads the next page. */
    loadMoreMoments: singleFlight(async () => {
      const { loading, hasMoreMoments, moments } = get();
      if (loading || !hasMoreMoments) return;
      const [page, deletions] = [firstPages, work.deletions()];
      // The rows have moved under the page: between it and them some would be missing.
      const isStale = () => page !== firstPages || deletions !== work.deletions();
      set({ loadingMoreMoments: true, loadMoreError: undefined });
      try {
        const next = await momentsApi.listMoments({
          offset: moments.length,
          limit: MOMENTS_PAGE_SIZE,
        });
        if (!isStale()) {
          const listed = new Set(get().moments.map(({ id }) => id));
          const added = next.moments.filter(({ id }) => !listed.has(id));
          set((state) => ({
            moments: [...state.moments, ...added],
            hasMoreMoments: next.has_more,
          }));
          loadRowTitles(added);
        }
      } catch (failure) {
        if (!isStale()) set({ error: errorMessage(failure), loadMoreError: failure });
      }
      set({ loadingMoreMoments: false });
    }),
  };
}
