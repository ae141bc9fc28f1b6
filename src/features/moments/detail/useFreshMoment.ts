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
 * Loads changes by other people when the user returns to the page, and once a minute. While the user is editing, it
 * only checks whether the moment was deleted.
 */
export function useFreshMoment(momentId: number, isBusy: boolean): void {
  const isFree = useEffectEvent(
    () => !isBusy && !isPageBusy() && !isTextInput(document.activeElement),
  );
  useEffect(() => {
    const { loadMoment, refreshMoment } = useMomentStore.getState();
    const shown = () => openDetail(useMomentStore.getState(), momentId);
    /**
     * Whether the moment may be loaded again. Checked after each response, too, because the user may have begun to
     * write.
     */
    const mayRefresh = () => shown() !== undefined && isFree();
    const refreshIfFree = () =>
      refreshMoment(
        momentId,
        ({ transcript_load_failed }) => !transcript_load_failed && mayRefresh(),
      );
    let isRefreshing = false;

    async function checkForChanges(): Promise<void> {
      try {
        const found = await momentsApi.getMoment(momentId, partsToCompare);
        const shownMoment = shown();
        if (shownMoment && mayRefresh() && isMomentOutdated(shownMoment, found))
          await refreshIfFree();
      } catch (failure) {
        // The moment was deleted. Load it again, so that the page shows the error.
        if (isNotFoundError(failure) && shown()) await loadMoment(momentId);
      }
    }
    async function refresh(): Promise<void> {
      isRefreshing = true;
      try {
        await refreshIfFree();
      } catch (failure) {
        if (isNotFoundError(failure)) await checkForChanges();
      } finally {
        isRefreshing = false;
      }
    }
    // Don't run `checkForChanges` during `refresh`, which also notices a deleted moment.
    const endings = [
      revalidateOnReturn(mayRefresh, refresh),
      revalidateOnReturn(() => shown() !== undefined && !isRefreshing, checkForChanges, {
        eachMinute: true,
      }),
    ];
    return () => endings.forEach((end) => end());
  }, [momentId]);
}
