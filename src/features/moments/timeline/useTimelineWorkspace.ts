import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { replaceQueryParam } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useColleagueAccess } from '../colleagueMoments.ts';
import { useMomentStore } from '../momentStore.ts';
import { useMomentRevalidation } from '../useMomentRevalidation.ts';
import type { Moment } from '#models/moments/moment.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { MomentDay } from './groupMomentsByDay.ts';
import { reachesBackTo, withOpenedMoment } from './timelineView.ts';
import { useMomentDeletion } from './selection/useMomentDeletion.ts';
import { useTimelineFilter } from './useTimelineFilter.ts';
import { useTimelineLayout } from './useTimelineLayout.ts';
import { useTimelineSelection } from './selection/useTimelineSelection.ts';

/** Only at its very top does a list not jump when something new comes. */
function isAtTop(list: HTMLElement | null): boolean {
  const { listing, listingMore } = useMomentStore.getState();
  if (!list || listing.loading || listingMore.loading) return false;
  return Math.max(list.scrollTop, window.scrollY, document.documentElement.scrollTop) === 0;
}

interface RowInViewOptions {
  list: RefObject<HTMLElement | null>;
  selectedId?: number;
  /** Whether the list can be seen beside the moment. */
  enabled: boolean;
  /** What the list shows: the row may come with it later. */
  sections: MomentDay[];
}

/** Brings the row of the opened moment into the middle of the list, once for each moment. */
function useSelectedRowInView(options: RowInViewOptions): void {
  const { list, selectedId, enabled, sections } = options;
  const shown = useRef<Element>(undefined);
  useEffect(() => {
    shown.current = undefined;
  }, [selectedId]);
  useEffect(() => {
    const scroller = list.current;
    if (!scroller || !enabled || selectedId === undefined) return undefined;
    // A list that has just been drawn finds its rows within a frame.
    const frame = requestAnimationFrame(() => {
      const row = scroller.querySelector(`[data-moment-id="${selectedId}"]`);
      if (!row || shown.current) return;
      row.closest('details')?.setAttribute('open', '');
      const { top, height } = row.getBoundingClientRect();
      const view = scroller.getBoundingClientRect();
      const middle = scroller.scrollTop + top - view.top - (view.height - height) / 2;
      const behavior = prefersReducedMotion() ? 'instant' : 'smooth';
      scroller.scrollTo({ top: Math.max(0, middle), behavior });
      shown.current = row;
    });
    return () => cancelAnimationFrame(frame);
  }, [list, selectedId, enabled, sections]);
}

/** Everything that the timeline page knows and does. */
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
  // A colleague's has no place among the user's own.
  const isOwn = useColleagueAccess(selectedId) === undefined;
  const opened = useMomentStore(({ currentDetail }) =>
    isOwn && currentDetail?.moment.id === selectedId ? currentDetail?.moment : undefined,
  );
  const moments = useMemo(() => withOpenedMoment(store.moments, opened), [store.moments, opened]);
  const filter = useTimelineFilter(moments, store.timelineAiTitles);

  const { loading, error } = store.listing;
  const isEmpty = !loading && moments.length === 0;
  // The opened moment alone is no list.
  const hasList = !loading || store.moments.length > 0;
  const listFailed = !loading && store.moments.length === 0 && error !== undefined;
  const isFirstUse = isEmpty && !store.hasMoreMoments && !listFailed;
  const { firstDay } = filter;
  /** Nothing can be said yet of the days that the user looks at. */
  const isDayAwaited =
    firstDay !== undefined && store.hasMoreMoments && !reachesBackTo(firstDay, store.moments);
  /** Further back there may still be what the user looks for. */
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
  // Before the first paint, or the page would flash as empty.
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
      // For the way back.
      replaceQueryParam('q', filter.query.trim());
      void navigate(appRoutes.moment(id));
      return;
    }
    setParams({ id: String(id) }, { replace: selectedId !== undefined });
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
