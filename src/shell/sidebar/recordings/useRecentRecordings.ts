/*
 * Combines the moment store with the current location into what the sidebar needs for its
 * recordings: at most eight moments in day groups, their titles and the selected one. Loading is
 * put off through afterUserBlocking when the component mounts.
 */
import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { afterUserBlocking } from '#base/userBlocking.ts';
import { newestMoments } from '#features/home/newestMoments.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { groupMomentsByDay } from '#features/moments/timeline/groupMomentsByDay.ts';
import { useMomentRevalidation } from '#features/moments/useMomentRevalidation.ts';
import { momentInView } from '#routing/momentInView.ts';

const shownInSidebar = 8;

/** Returns the user's newest recordings, grouped by day. */
export function useRecentRecordings() {
  const { pathname, search } = useLocation();
  const moments = useMomentStore((store) => store.moments);
  const titles = useMomentStore((store) => store.timelineAiTitles);
  const [isRequested, setRequested] = useState(false);
  // What afterUserBlocking returns becomes the cleanup of this effect.
  useEffect(
    () =>
      afterUserBlocking(() => {
        void useMomentStore.getState().loadMoments();
        // Set once the load has started, not when it has finished, because the promise isn't
        // awaited.
        setRequested(true);
      }),
    [],
  );
  useMomentRevalidation();
  return {
    groups: groupMomentsByDay(newestMoments(moments, shownInSidebar)),
    titles,
    isRequested,
    selected: momentInView(pathname, search),
  };
}
