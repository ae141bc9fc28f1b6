import { backoffDelay } from '#base/backoffDelay.ts';
import { isNetworkFailure } from '#transport/failures/errors.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import type { Copy } from './copy.ts';

/**
 * After this many attempts, the whole file is uploaded instead of the pieces. The delays between the attempts add up to
 * four minutes.
 */
const mostTries = 8;

export const longestDelayMs = 300_000;
const firstPauseMs = 2000;

type Retries = Pick<Copy, 'retryRound' | 'nextRetryAt' | 'waitingSince' | 'isUnanswered' | 'error'>;

/** Whether the upload has made no progress for four minutes, although the service responded. */
export const isStuck = ({ retryRound }: Pick<Retries, 'retryRound'>): boolean =>
  retryRound >= mostTries;

/** Whether the next attempt is due. A time in the far future means that the device's clock has been set back. */
export const isDue = ({ nextRetryAt = 0 }: Partial<Retries>, now: number): boolean =>
  nextRetryAt <= now || nextRetryAt > now + longestDelayMs;

/** Returns when to try again after a failure. Attempts before the due time aren't counted. */
export function nextTry(retries: Retries, first: number, most = Infinity): Partial<Retries> {
  const now = Date.now();
  if (retries.retryRound > 0 && !isDue(retries, now)) return {};
  const retryRound = Math.min(most, retries.retryRound + 1);
  return {
    retryRound,
    nextRetryAt: now + backoffDelay(retryRound - 1, first, longestDelayMs),
    waitingSince: Math.min(retries.waitingSince ?? now, now),
  };
}

/**
 * Returns the changes to a copy after an upload in pieces has failed. While the service doesn't respond, the upload
 * never counts as stuck.
 */
export function nextRetry(
  retries: Retries,
  failure: unknown,
  isAnswered: boolean,
): Partial<Retries> {
  // Start counting again when the service stops or starts responding.
  const isSame = Boolean(retries.isUnanswered) !== isAnswered;
  const counted = isSame ? retries : { ...retries, retryRound: 0 };
  return {
    ...nextTry(counted, firstPauseMs, isAnswered ? mostTries : mostTries - 1),
    isUnanswered: !isAnswered,
    error: isNetworkFailure(failure) ? undefined : uploadFailureMessage(failure),
  };
}

/** Resets the number of attempts. Used when the next attempt differs from the failed ones. */
export const noRetry = { retryRound: 0, nextRetryAt: undefined, error: undefined } as const;

/** Resets the attempts after some of the recording has been uploaded. */
export const arrived = { ...noRetry, waitingSince: undefined } as const;
