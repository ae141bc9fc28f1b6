import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { withoutMoment } from '../store/state.ts';
import { takeNewDetail } from '../store/applyMomentDetail.ts';
import { followProcessing } from './followProcessing.ts';

/** The words that were heard stand in for the summary until there is one. */
export const reconcileRecordedMoment = (detail: MomentDetail, preview: string): MomentDetail =>
  preview && !detail.moment.summary?.trim()
    ? { ...detail, moment: { ...detail.moment, transcript_preview: preview } }
    : detail;

/**
 * Follows a moment that a recording has just made, until it has its words and its sound, or has waited for them long
 * enough. Gives nothing when nobody needs the answer any more.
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
