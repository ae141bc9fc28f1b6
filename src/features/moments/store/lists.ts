import { loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { activeRecordingsApi } from '#features/recorderState/activeRecordings/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment } from '#models/moments/moment.ts';
import { aiTitles } from './aiTitles.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

export const MOMENTS_PAGE_SIZE = 50;
/** Each further page repeats this many known rows, so that none is missing after a few deletions on another device. */
const repeatedRows = 10;

const idsOf = (moments: Moment[]): Set<number> => new Set(moments.map(({ id }) => id));

/**
 * Returns the moments of a response. A finished summary stays finished, because the response may be older than the known
 * moments.
 */
function mergeListedMoments(listed: Moment[], shown: Moment[]): Moment[] {
  const knownById = new Map(shown.map((moment) => [moment.id, moment]));
  return listed.map((moment) => {
    const wasDone = knownById.get(moment.id)?.status === 'done' && moment.status === 'processing';
    const isDone = wasDone || Boolean(moment.summary?.trim());
    return isDone ? { ...moment, status: 'done' } : moment;
  });
}

/**
 * Returns the known rows that follow the reloaded first page. Returns no rows if there may be a gap after that page.
 */
function rowsBehind(firstPage: Moment[], shown: Moment[]): Moment[] {
  const listedIds = idsOf(firstPage);
  const lastCommon = shown.findLastIndex(({ id }) => listedIds.has(id));
  return lastCommon < 0 ? [] : shown.slice(lastCommon + 1);
}

/** Loads the timeline in pages. */
export function momentLists(store: MomentStoreHandle) {
  const { get, set, work } = store;
  const { loadRowTitles, loadActivityMomentTitles } = aiTitles(store);
  /** How often the first page has been loaded. Other requests compare this number to notice that they are outdated. */
  let firstPageLoads = 0;

  async function loadRecordingStates(): Promise<void> {
    const load = firstPageLoads;
    const sessions = await activeRecordingsApi.listActiveRecordingSessions();
    if (load !== firstPageLoads) return;
    const states = sessions.map(({ moment, recording }) => [
      moment.id,
      recording?.state ?? 'active',
    ]);
    // The response contains only the user's own recordings, so keep the states of their colleagues' recordings.
    set(({ moments, recordingStates }) => ({
      recordingStates: {
        ...recordingStates,
        ...Object.fromEntries([...moments.map(({ id }) => [id, undefined]), ...states]),
      },
    }));
  }

  async function loadFirstPage(): Promise<void> {
    const knownIds = idsOf(get().moments);
    const { moments, has_more } = await momentsApi.listMoments({ limit: MOMENTS_PAGE_SIZE });
    const listedIds = idsOf(moments);
    set((state) => {
      // Keep moments that were created on this page during the request, because the response may not contain them.
      const created = state.moments.filter(({ id }) => !knownIds.has(id) && !listedIds.has(id));
      // Keep the rows after the first page, so that the user's scroll position doesn't change.
      const behind = has_more ? rowsBehind(moments, state.moments) : [];
      return {
        moments: [...created, ...mergeListedMoments(moments, state.moments), ...behind],
        hasMoreMoments: behind.length > 0 ? state.hasMoreMoments : has_more,
        isListed: true,
      };
    });
    loadRowTitles(get().moments);
    if (get().moments.some(({ status }) => status === 'pending'))
      loadRecordingStates().catch(() => {});
  }

  async function loadNextPage(): Promise<void> {
    const [load, deletions] = [firstPageLoads, work.deleted.size];
    const knownIds = idsOf(get().moments);
    const offset = Math.max(0, knownIds.size - repeatedRows);
    const next = await momentsApi.listMoments({ offset, limit: MOMENTS_PAGE_SIZE });
    // Ignore the response if the known rows have changed during the request, because there could be a gap.
    if (load !== firstPageLoads || deletions !== work.deleted.size) return;
    const added = next.moments.filter(({ id }) => !knownIds.has(id));
    set(({ moments }) => ({
      moments: [...moments, ...added.filter(({ id }) => moments.every((row) => row.id !== id))],
      hasMoreMoments: next.has_more,
    }));
    loadRowTitles(added);
  }

  const trackLoading = (part: 'listing' | 'listingMore', load: () => Promise<void>) =>
    loadInto(
      (step) => set((state) => ({ [part]: { ...state[part], ...step } })),
      async () => {
        await load();
        return {};
      },
    );

  return {
    loadActivityMomentTitles,

    /** Loads the first page. Errors are stored in the state. */
    loadMoments: singleFlight(async () => {
      firstPageLoads += 1;
      set({ listingMore: { loading: get().listingMore.loading } });
      await trackLoading('listing', loadFirstPage);
    }),

    /** Loads the next page. Errors are stored in the state. */
    loadMoreMoments: singleFlight(async () => {
      if (get().listing.loading || !get().hasMoreMoments) return;
      await trackLoading('listingMore', loadNextPage);
    }),
  };
}
