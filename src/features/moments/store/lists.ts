import { loadInto } from '#base/loading.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { activeRecordingsApi } from '#features/recorderState/activeRecordings/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentList } from '#models/moments/calls.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentStoreHandle } from './storeHandle.ts';
import { aiTitles } from './aiTitles.ts';

export const MOMENTS_PAGE_SIZE = 50;
const rowsInCommon = 10;

/**
 * Merges the moments from the service with the known ones. A finished summary stays finished, because the response may
 * be outdated.
 */
function mergeListedMoments(listed: Moment[], current: Moment[]): Moment[] {
  const known = new Map(current.map((moment) => [moment.id, moment]));
  return listed.map((moment) => {
    const before = known.get(moment.id);
    const wasDone = before?.status === 'done' && moment.status === 'processing';
    const isDone = wasDone || Boolean(moment.summary?.trim());
    return isDone ? { ...moment, status: 'done' } : moment;
  });
}

/**
 * Returns the known rows that follow the reloaded first page. Returns no rows if there may be a gap after that page.
 */
function rowsBehind(firstPage: Moment[], current: Moment[]): Moment[] {
  const listed = new Set(firstPage.map(({ id }) => id));
  const lastCommon = current.findLastIndex(({ id }) => listed.has(id));
  return lastCommon < 0 ? [] : current.slice(lastCommon + 1);
}

/** Loads the timeline in pages. */
export function momentLists(store: MomentStoreHandle) {
  const { get, set, work } = store;
  const { loadRowTitles, loadActivityMomentTitles } = aiTitles(store);
  let firstPages = 0;
  /** The number of moments that the service reported with its last list. */
  let total = 0;

  async function loadRecordingStates(): Promise<void> {
    const page = firstPages;
    const sessions = await activeRecordingsApi.listActiveRecordingSessions();
    if (page !== firstPages) return;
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

  /** Loads the first page again. If moments were deleted elsewhere, all other loaded pages are reloaded, too. */
  async function reloadPages(
    known: ReadonlySet<number>,
  ): Promise<Omit<MomentList, 'total'> & { isAsBefore: boolean }> {
    const first = await momentsApi.listMoments({ limit: MOMENTS_PAGE_SIZE });
    const isNew = ({ id }: Moment) => !known.has(id);
    const isAsBefore = first.total === total + first.moments.filter(isNew).length;
    let { moments, has_more } = first;
    while (!isAsBefore && has_more && moments.length < known.size) {
      const offset = moments.length - rowsInCommon;
      const next = await momentsApi.listMoments({ offset, limit: MOMENTS_PAGE_SIZE });
      const ids = new Set(moments.map(({ id }) => id));
      moments = [...moments, ...next.moments.filter(({ id }) => !ids.has(id))];
      has_more = next.has_more && moments.length > ids.size;
    }
    total = first.total;
    return { moments, has_more, isAsBefore };
  }

  async function readFirstPage(): Promise<void> {
    const known = new Set(get().moments.map(({ id }) => id));
    const { moments, has_more, isAsBefore } = await reloadPages(known);
    const listed = new Set(moments.map(({ id }) => id));
    set((state) => {
      // Keep moments that were created on this page during the request, because the response may not contain them.
      const made = state.moments.filter(({ id }) => !known.has(id) && !listed.has(id));
      // Keep the rows after the first page, so that the user's scroll position doesn't change.
      const rest = has_more && isAsBefore ? rowsBehind(moments, state.moments) : [];
      return {
        moments: [...made, ...mergeListedMoments(moments, state.moments), ...rest],
        hasMoreMoments: rest.length > 0 ? state.hasMoreMoments : has_more,
        isListed: true,
      };
    });
    loadRowTitles(get().moments);
    if (get().moments.some(({ status }) => status === 'pending'))
      loadRecordingStates().catch(() => {});
  }

  /** Loads the next page. The request includes some known rows, to notice if rows have moved after a deletion. */
  async function readNextPage(): Promise<void> {
    const [page, deletions] = [firstPages, work.deleted.size];
    const known = new Set(get().moments.map(({ id }) => id));
    let offset = known.size;
    do {
      offset = Math.max(0, offset - rowsInCommon);
      const next = await momentsApi.listMoments({ offset, limit: MOMENTS_PAGE_SIZE });
      // Ignore the response if the known rows have changed during the request, because there could be a gap.
      if (page !== firstPages || deletions !== work.deleted.size) return;
      if (offset > 0 && !next.moments.some(({ id }) => known.has(id))) continue;
      const added = next.moments.filter(({ id }) => !known.has(id));
      set(({ moments }) => ({
        moments: [...moments, ...added.filter(({ id }) => moments.every((row) => row.id !== id))],
        hasMoreMoments: next.has_more,
      }));
      loadRowTitles(added);
      return;
    } while (offset > 0);
  }

  const trackLoading = (part: 'listing' | 'listingMore', read: () => Promise<void>) =>
    loadInto(
      (step) => set((state) => ({ [part]: { ...state[part], ...step } })),
      async () => {
        await read();
        return {};
      },
    );

  return {
    loadActivityMomentTitles,

    /** Loads the first page. Errors are stored in the state. */
    loadMoments: singleFlight(async () => {
      firstPages += 1;
      set({ listingMore: { loading: get().listingMore.loading } });
      await trackLoading('listing', readFirstPage);
    }),

    /** Loads the next page. Errors are stored in the state. */
    loadMoreMoments: singleFlight(async () => {
      if (get().listing.loading || !get().hasMoreMoments) return;
      await trackLoading('listingMore', readNextPage);
    }),
  };
}
