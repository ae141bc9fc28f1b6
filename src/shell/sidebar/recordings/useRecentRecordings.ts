import { whenFree } from '#base/awaited.ts';
import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { isRecorderBusy } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { groupMomentsByDay } from '#features/moments/timeline/groupMomentsByDay.ts';
import { newestMoments } from '#features/home/newestMoments.ts';
import { useKeptFresh } from '#ui/environment/keepFresh.ts';
import { useToday } from '#ui/environment/newDay.ts';
import { momentInView } from '../../frame/momentInView.ts';

const shownInSidebar = 8;

/** The user's newest recordings by day. */
export function useRecentRecordings() {
  const { pathname, search } = useLocation();
  const moments = useMomentStore((store) => store.moments);
  const titles = useMomentStore((store) => store.timelineAiTitles);
  const [asked, setAsked] = useState(false);
  useEffect(
    () =>
      whenFree(() => {
        void useMomentStore.getState().loadMoments();
        setAsked(true);
      }),
    [],
  );
  useToday();
  // The home looks by itself, as does the timeline, and that only where it doesn't jump.
  useKeptFresh(() => useMomentStore.getState().loadMoments(), {
    canRefresh: () =>
      pathname !== appRoutes.record &&
      pathname !== appRoutes.timeline &&
      !isRecorderBusy(useRecorderStore.getState()),
    always: true,
  });
  return {
    groups: groupMomentsByDay(newestMoments(moments, shownInSidebar)),
    titles,
    asked,
    selected: momentInView(pathname, search),
  };
}
