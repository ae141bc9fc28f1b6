import { momentsApi } from '#models/moments/api.ts';
import { forgetToSumUp, pendingSummaries, noteToSumUp } from '#models/moments/pendingSummaries.ts';
import { mayPassLater } from '#features/upload/service/retryable.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { useMomentStore } from '../momentStore.ts';

/**
 * Has a new moment summed up: now, or as soon as the service can be reached. Fails with what another try would not change.
 */
export async function requestSummary(momentId: number): Promise<void> {
  noteToSumUp(momentId);
  try {
    await useMomentStore.getState().processMoment(momentId);
  } catch (failure) {
    if (mayPassLater(failure)) return;
    forgetToSumUp(momentId);
    throw failure;
  }
  forgetToSumUp(momentId);
}

/** Sums up what was saved before the service or this device had gone. */
export async function sumUpLeftMoments(): Promise<void> {
  for (const momentId of pendingSummaries()) {
    const found = await momentsApi.getMoment(momentId).catch(ignoreNotFound);
    // The service may have heard of it, or somebody have deleted it.
    if (found?.moment.status === 'uploaded') await requestSummary(momentId);
    else forgetToSumUp(momentId);
  }
}
