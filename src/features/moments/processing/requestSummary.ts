import { momentsApi } from '#models/moments/api.ts';
import {
  removePendingSummary,
  countSummaryFailure,
  addPendingSummary,
  pendingSummaries,
} from '#models/moments/pendingSummaries.ts';
import { mayPassLater } from '#features/upload/service/retryable.ts';
import { ignoreNotFound, isNetworkFailure } from '#transport/failures/errors.ts';
import { useMomentStore } from '../momentStore.ts';

/** What the service fails with so often is left to its user: that takes about five minutes. */
const mostFailures = 10;

/** Whether it is to be asked again, also should it have failed for a while. */
const mayBeWritten = (momentId: number, failure: unknown): boolean =>
  mayPassLater(failure) &&
  (isNetworkFailure(failure) || countSummaryFailure(momentId) < mostFailures);

/**
 * Has a new moment summed up: now, or as soon as the service can be reached. Fails with what another try would not change.
 */
export async function requestSummary(momentId: number): Promise<void> {
  addPendingSummary(momentId);
  try {
    await useMomentStore.getState().processMoment(momentId);
  } catch (failure) {
    if (mayBeWritten(momentId, failure)) return;
    removePendingSummary(momentId);
    throw failure;
  }
  removePendingSummary(momentId);
}

/** Sums up what was saved before the service or this device had gone. */
export async function sumUpLeftMoments(
  tellFailure: (momentId: number, failure: unknown) => void,
): Promise<void> {
  for (const momentId of pendingSummaries()) {
    const found = await momentsApi.getMoment(momentId).catch(ignoreNotFound);
    // The service may have heard of it, or somebody have deleted it.
    if (found?.moment.status === 'uploaded')
      await requestSummary(momentId).catch((failure: unknown) => tellFailure(momentId, failure));
    else removePendingSummary(momentId);
  }
}
