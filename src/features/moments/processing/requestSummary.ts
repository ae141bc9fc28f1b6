import { mayPassLater } from '#features/upload/service/retryable.ts';
import { momentsApi } from '#models/moments/api.ts';
import {
  removePendingSummary,
  countSummaryFailure,
  addPendingSummary,
  pendingSummaries,
} from '#models/moments/pendingSummaries.ts';
import { ignoreNotFound, isNetworkFailure } from '#transport/failures/errors.ts';
import { useMomentStore } from '../momentStore.ts';

/** After this many failures, which take about five minutes, the summary is no longer requested automatically. */
const mostFailures = 10;

/** Whether to request the summary again later. A network failure doesn't count towards the limit. */
const shouldRetry = (momentId: number, failure: unknown): boolean =>
  mayPassLater(failure) &&
  (isNetworkFailure(failure) || countSummaryFailure(momentId) < mostFailures);

/**
 * Requests the summary of a new moment. After a temporary failure, the request is repeated later. Rejects after any
 * other failure.
 */
export async function requestSummary(momentId: number): Promise<void> {
  addPendingSummary(momentId);
  try {
    await useMomentStore.getState().processMoment(momentId);
  } catch (failure) {
    if (shouldRetry(momentId, failure)) return;
    removePendingSummary(momentId);
    throw failure;
  }
  removePendingSummary(momentId);
}

/** Requests summaries that are still missing, because the service had failed or the page was closed. */
export async function summarizePendingMoments(
  reportFailure: (momentId: number, failure: unknown) => void,
): Promise<void> {
  for (const momentId of pendingSummaries()) {
    const found = await momentsApi.getMoment(momentId).catch(ignoreNotFound);
    // Request the summary only if it is still missing. The service may have received the earlier request, or the moment
    // may have been deleted.
    if (found?.moment.status === 'uploaded')
      await requestSummary(momentId).catch((failure: unknown) => reportFailure(momentId, failure));
    else removePendingSummary(momentId);
  }
}
