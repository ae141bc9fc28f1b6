import { useEffect, useEffectEvent } from 'react';
import { momentsApi } from '#models/moments/api.ts';
import { isMomentOutdated, partsToCompare } from '#models/moments/isMomentOutdated.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { isPageBusy } from '#ui/environment/isPageBusy.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { revalidateOnReturn } from '#ui/environment/revalidateOnReturn.ts';
import { useMomentStore } from '../momentStore.ts';
import { openDetail } from '../store/state.ts';

/**
 * Shows what others change to whoever reads the moment or comes back to it, but never under their hands. That somebody
 * has deleted it is told at any time: the editors offer what was written.
 */
export function useFreshMoment(momentId: number, isBusy: boolean): void {
  const isFree = useEffectEvent(
    () => !isBusy && !isPageBusy() && !isTextInput(document.activeElement),
  );
  useEffect(() => {
    const { loadMoment, refreshMoment } = useMomentStore.getState();
    const shown = () => openDetail(useMomentStore.getState(), momentId);
    /** Asked once more when the answer comes: they may be writing by then, or have gone on to another moment. */
    const mayRefresh = () => shown() !== undefined && isFree();
    const readAgain = () =>
      refreshMoment(
        momentId,
        ({ transcript_load_failed }) => !transcript_load_failed && mayRefresh(),
      );
    let isRefreshing = false;

    async function look(): Promise<void> {
      try {
        const found = await momentsApi.getMoment(momentId, partsToCompare);
        const known = shown();
        if (known && mayRefresh() && isMomentOutdated(known, found)) await readAgain();
      } catch (failure) {
        // Opened anew, it says so.
        if (isNotFoundError(failure) && shown()) await loadMoment(momentId);
      }
    }
    async function refresh(): Promise<void> {
      isRefreshing = true;
      try {
        await readAgain();
      } catch (failure) {
        if (isNotFoundError(failure)) await look();
      } finally {
        isRefreshing = false;
      }
    }
    // The first also finds out what the second looks for.
    const endings = [
      revalidateOnReturn(mayRefresh, refresh),
      revalidateOnReturn(() => shown() !== undefined && !isRefreshing, look, { always: true }),
    ];
    return () => endings.forEach((end) => end());
  }, [momentId]);
}
