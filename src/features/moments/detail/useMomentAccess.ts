import { useEffect } from 'react';
import { revalidateOnReturn } from '#ui/environment/revalidateOnReturn.ts';
import { type ColleagueAccess, useColleagueAccess, useProjectSearch } from '../colleagueMoments.ts';
import { useMomentStore } from '../momentStore.ts';
import type { MomentState } from '../store/state.ts';

const isListed = ({ moments }: Pick<MomentState, 'moments'>, momentId: number): boolean =>
  moments.some(({ id }) => id === momentId);

/** Finds out whether a loaded moment that is missing in the timeline belongs to a colleague. */
function useOwnerSearch(momentId: number, isOwnerUnknown: boolean): void {
  useEffect(() => {
    if (!isOwnerUnknown) return undefined;
    let isCancelled = false;
    async function search(): Promise<void> {
      // Search the user's own moments first, because this takes only one request.
      await useMomentStore.getState().loadMoments();
      if (isCancelled || isListed(useMomentStore.getState(), momentId)) return;
      await useProjectSearch.getState().findColleagueMoments();
    }
    void search();
    return () => void (isCancelled = true);
  }, [momentId, isOwnerUnknown]);
}

/** Returns how the user may access a colleague's moment, or undefined for the user's own moment. */
export function useMomentAccess(momentId: number, isLoaded: boolean): ColleagueAccess | undefined {
  const access = useColleagueAccess(momentId);
  const isInTimeline = useMomentStore((store) => isListed(store, momentId));
  const isColleagues = access !== undefined;
  useOwnerSearch(momentId, !isColleagues && isLoaded && !isInTimeline);

  useEffect(() => {
    if (!isColleagues) return undefined;
    const refreshAccess = () => useProjectSearch.getState().refreshColleagueAccess(momentId);
    refreshAccess().catch(() => {});
    return revalidateOnReturn(() => true, refreshAccess, { eachMinute: true });
  }, [momentId, isColleagues]);
  return access;
}
