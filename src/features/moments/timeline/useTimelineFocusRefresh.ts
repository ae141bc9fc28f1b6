import { type RefObject, useEffect } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isRecorderBusy } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { keepFresh } from '#ui/environment/keepFresh.ts';
import { useMomentStore } from '../momentStore.ts';

/** Only at its very top does a list not jump when something new comes. */
function canRefreshTimeline(list: HTMLElement | null): boolean {
  const { listing, listingMore } = useMomentStore.getState();
  if (!list || listing.loading || listingMore.loading) return false;
  const scrolled = [list.scrollTop, window.scrollY, document.documentElement.scrollTop];
  return Math.max(...scrolled) === 0 && !isRecorderBusy(useRecorderStore.getState());
}

/** Shows what other devices add while the user looks at the top of the timeline, or was away. */
export function useTimelineFocusRefresh(list: RefObject<HTMLElement | null>): void {
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  useEffect(() => {
    if (userId === undefined) return undefined;
    return keepFresh(
      () => canRefreshTimeline(list.current),
      () => useMomentStore.getState().loadMoments(),
      { always: true },
    );
  }, [userId, list]);
}
