import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { takeNewDetail } from '../store/applyMomentDetail.ts';
import { withoutMoment } from '../store/state.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { followProcessing } from './followProcessing.ts';

/** Shows the live transcript as a preview until the moment has a summary. */
export const reconcileRecordedMoment = (detail: MomentDetail, preview: string): MomentDetail =>
  preview && !detail.moment.summary?.trim()
    ? { ...detail, moment: { ...detail.moment, transcript_preview: preview } }
    : detail;

/**
 * Follows a moment that has just been recorded, until its transcript and recording are available or are no longer
 * expected. Resolves to undefined if the work was cancelled or the moment was deleted.
 */
export async function watchRecordedMoment(
  store: MomentStoreHandle,
  momentId: number,
  preview: string,
): Promise<MomentDetail | undefined> {
  const { watches, work } = store;
  const control = new AbortController();
  const found = await work.during(momentId, control, async (signal) => {
    watches.get(momentId)?.abort();
    watches.set(momentId, control);
    try {
      return await followProcessing(store, momentId, signal, (state, detail) =>
        takeNewDetail(state, reconcileRecordedMoment(detail, preview)),
      );
    } catch (failure) {
      if (isNotFoundError(failure)) store.set((state) => withoutMoment(state, momentId));
      return undefined;
    }
  });
  if (watches.get(momentId) === control) watches.delete(momentId);
  return found;
}
