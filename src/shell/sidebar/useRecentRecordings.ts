/*
 * Joins the newest moments from the store with the current location and the state of the listing.
 * It starts a load on mount and also returns the load function, so that a caller can run it again,
 * for example after an error.
 */
import { useLayoutEffect } from 'react';
import { useLocation } from 'react-router';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { groupMomentsByDay } from '#features/moments/timeline/groupMomentsByDay.ts';
import { newestMoments } from '#features/home/newestMoments.ts';
import { momentInView } from '../frame/momentInView.ts';

/**
 * An upper limit across all days together, because the moments are cut before they are grouped.
 */
const shownInSidebar = 8;

/** The user's newest recordings by day. */
export function useRecentRecordings() {
  const { pathname, search } = useLocation();
  const moments = useMomentStore((store) => store.moments);
  const titles = useMomentStore((store) => store.timelineAiTitles);
  const { loading, error } = useMomentStore((store) => store.listing);
  const load = useMomentStore((store) => store.loadMoments);
  // Before the first paint, or the list would flash as empty.
  useLayoutEffect(() => void load(), [load]);
  return {
    groups: groupMomentsByDay(newestMoments(moments, shownInSidebar)),
    titles,
    selected: momentInView(pathname, search),
    loading,
    error,
    load,
  };
}
