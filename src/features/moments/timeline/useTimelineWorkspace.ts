import { useLayoutEffect, useMemo, useRef } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import type { Moment } from '#models/moments/moment.ts';
import { replaceQueryParam } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useColleagueAccess } from '../colleagueMoments.ts';
import { useMomentStore } from '../momentStore.ts';
import { useMomentRevalidation } from '../useMomentRevalidation.ts';
import { useMomentDeletion } from './selection/useMomentDeletion.ts';
import { useTimelineSelection } from './selection/useTimelineSelection.ts';
import { reachesBackTo, withOpenedMoment } from './timelineView.ts';
import { useSelectedRowInView } from './useSelectedRowInView.ts';
import { useTimelineFilter } from './useTimelineFilter.ts';
import { useTimelineLayout } from './useTimelineLayout.ts';

/** Whether the list is at its top and not loading, so that an update doesn't move the rows that the user is reading. */
function isAtTop(list: HTMLElement | null): boolean {
  const { listing, listingMore } = useMomentStore.getState();
  if (!list || listing.loading || listingMore.loading) return false;
  return Math.max(list.scrollTop, window.scrollY, document.documentElement.scrollTop) === 0;
}

/** Returns the state and functions that the components of the timeline share. */
export function useTimelineWorkspace() {
  const navigate = useNavigate();
  const [params, setParams] = useSearchParams();
  const selectedId = Number(params.get('id')) || undefined;
  const store = useMomentStore(
    useShallow((state) => ({
      moments: state.moments,
      hasMoreMoments: state.hasMoreMoments,
      timelineAiTitles: state.timelineAiTitles,
      listing: state.listing,
      listingMore: state.listingMore,
      loadMoments: state.loadMoments,
      loadMoreMoments: state.loadMoreMoments,
      deleteMoment: state.deleteMoment,
    })),
  );
  // The moment of a colleague doesn't belong in the user's own timeline.
  const isOwn = useColleagueAccess(selectedId) === undefined;
  const opened = useMomentStore(({ currentDetail }) =>
    isOwn && currentDetail?.moment.id === selectedId ? currentDetail?.moment : undefined,
  );
  const moments = useMemo(() => withOpenedMoment(store.moments, opened), [store.moments, opened]);
  const filter = useTimelineFilter(moments, store.timelineAiTitles);

  const { loading, error } = store.listing;
  const isEmpty = !loading && moments.length === 0;
  // While the timeline is loading, the open moment may be the only row, so don't count it as a list.
  const hasList = !loading || store.moments.length > 0;
  const listFailed = !loading && store.moments.length === 0 && error !== undefined;
  const isFirstUse = isEmpty && !store.hasMoreMoments && !listFailed;
  const { firstDay } = filter;
  /** Whether some moments of the selected day or month have not loaded yet. */
  const isDayAwaited =
    firstDay !== undefined && store.hasMoreMoments && !reachesBackTo(firstDay, store.moments);
  /** Whether moments that have not loaded yet could match the filter. */
  const isMoreToSearch = filter.selectedDay ? isDayAwaited : store.hasMoreMoments;
  const fullEmptyCanvas = selectedId === undefined && isFirstUse;
  const layout = useTimelineLayout({ selectedId, isEmpty: fullEmptyCanvas });

  const deletion = useMomentDeletion();
  const selection = useTimelineSelection({
    moments: filter.visible,
    onDelete: store.deleteMoment,
    scopeKey: filter.scopeKey,
  });

  const list = useRef<HTMLDivElement>(null);
  const { loadMoments } = store;
  // Start before the first paint. Otherwise, the page would look empty at first.
  useLayoutEffect(() => void loadMoments(), [loadMoments]);
  useMomentRevalidation(() => isAtTop(list.current));
  useSelectedRowInView({
    list,
    selectedId,
    enabled: layout.wide && layout.isListVisible && hasList,
    sections: filter.sections,
  });

  function openMoment({ id }: Moment) {
    if (!layout.wide) {
      // Keep the query in the URL, so that the search is still there when the user comes back.
      replaceQueryParam('q', filter.query.trim());
      void navigate(appRoutes.moment(id), { state: { isFromTimeline: true } });
      return;
    }
    // If the moment is already open, keep its tab and its place.
    if (id !== selectedId) setParams({ id: String(id) }, { replace: selectedId !== undefined });
    layout.closeDrawer();
  }

  return {
    ...store,
    moments,
    selectedId,
    filter,
    layout,
    selection,
    list,
    hasList,
    listFailed,
    isFirstUse,
    fullEmptyCanvas,
    isDayAwaited,
    hasNoFilteredResults:
      !loading && moments.length > 0 && filter.visible.length === 0 && !isMoreToSearch,
    openMoment,
    removeMoment: deletion.remove,
    deleteDialog: deletion.dialog,
  };
}

export type TimelineWorkspace = ReturnType<typeof useTimelineWorkspace>;
