/*
 * Filters the loaded timeline by day and pages on until an older moment turns up. Each new page
 * changes `moments`, which repeats the filter and, if needed, the request.
 */
import { useEffect, useMemo } from 'react';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useMomentStore } from './momentStore.ts';
import { momentDate } from './timeline/groupMomentsByDay.ts';

/** Returns all moments since a day. Loads more of the timeline if needed, and returns undefined until then. */
export function useMomentsSince(day: string): Moment[] | undefined {
  const moments = useMomentStore((store) => store.moments);
  const hasMore = useMomentStore((store) => store.hasMoreMoments);
  const isListing = useMomentStore(({ listing }) => listing.loading);
  const since = useMemo(
    () => moments.filter((moment) => isoDayKey(momentDate(moment)) >= day),
    [moments, day],
  );
  // If every loaded moment passes the filter, the next page may hold more of them. A single older
  // moment ends the search, which relies on a list that runs from new to old. An empty list with
  // more to come also counts as cut, because 0 equals 0.
  const isCut = hasMore && since.length === moments.length;
  useEffect(() => {
    // Wait for a running request. Its end changes `isListing`, so the effect runs again.
    if (isCut && !isListing) void useMomentStore.getState().loadMoreMoments();
  }, [isCut, isListing, moments.length]);
  return isCut ? undefined : since;
}
