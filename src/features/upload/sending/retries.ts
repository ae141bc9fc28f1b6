import { backoffDelay } from '#base/backoffDelay.ts';
import { isNetworkFailure } from '#transport/failures/errors.ts';
import { largestRetryRound } from '../record/state.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';

/** In milliseconds. */
export const longestDelay = 300_000;
const firstRetryDelay = 2000;

/** How long to wait after that many failures in a row. */
const segmentedRetryDelay = (round: number): number =>
  backoffDelay(Math.max(1, round) - 1, firstRetryDelay, longestDelay);

/** What to note after another failure. */
export function nextRetry({ retryRound }: { retryRound: number }, failure: unknown) {
  // As long as nobody answers, nothing says that another way would be better.
  const largest = isNetworkFailure(failure) ? largestRetryRound - 1 : largestRetryRound;
  const round = Math.min(largest, retryRound + 1);
  return {
    retryRound: round,
    nextRetryAt: Date.now() + segmentedRetryDelay(round),
    error: uploadFailureMessage(failure),
  };
}

/** Whether the next try is due. It is, too, where the clock of the device was set back since: nobody waits for hours. */
export const isDue = ({ nextRetryAt = 0 }: { nextRetryAt?: number }, now: number): boolean =>
  nextRetryAt <= now || nextRetryAt > now + longestDelay;

export const noRetry = { retryRound: 0, nextRetryAt: undefined, error: undefined };
