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
const firstPieceDelayMs = 2000;

type Retries = Pick<Copy, 'retryRound' | 'nextRetryAt' | 'waitingSince' | 'isUnanswered' | 'error'>;

/** Whether the upload has made no progress for four minutes, although the service responded. */
export const isStuck = ({ retryRound }: Pick<Retries, 'retryRound'>): boolean =>
  retryRound >= mostTries;

/** Whether the next attempt is due. A time in the far future means that the device's clock has been set back. */
export const isDue = ({ nextRetryAt = 0 }: Partial<Retries>, now: number): boolean =>
  nextRetryAt <= now || nextRetryAt > now + longestDelayMs;

/**
 * Returns the changes to a copy after a failed attempt, with the time of the next one. Failures before that time aren't
 * counted.
 */
export function countFailure(
  retries: Retries,
  firstDelayMs: number,
  mostCounted = Infinity,
): Partial<Retries> {
  const now = Date.now();
  if (retries.retryRound > 0 && !isDue(retries, now)) return {};
  const retryRound = Math.min(mostCounted, retries.retryRound + 1);
  return {
    retryRound,
    nextRetryAt: now + backoffDelay(retryRound - 1, firstDelayMs, longestDelayMs),
    waitingSince: Math.min(retries.waitingSince ?? now, now),
  };
}

/**
 * Returns the changes to a copy after the upload of its pieces, or its deletion, has failed. While the service doesn't
 * respond, the upload never counts as stuck.
 */
export function countFailedRequest(
  retries: Retries,
  failure: unknown,
  isAnswered: boolean,
): Partial<Retries> {
  // Start counting again when the service stops or starts responding.
  const wasAnswered = !retries.isUnanswered;
  const counted = isAnswered === wasAnswered ? retries : { ...retries, retryRound: 0 };
  return {
    ...countFailure(counted, firstPieceDelayMs, isAnswered ? mostTries : mostTries - 1),
    isUnanswered: !isAnswered,
    error: isNetworkFailure(failure) ? undefined : uploadFailureMessage(failure),
  };
}

/** Changes that reset the number of failures. Used when the next attempt differs from the failed ones. */
export const noFailures = { retryRound: 0, nextRetryAt: undefined, error: undefined } as const;

/** Changes to a copy after some more of the recording has been uploaded. */
export const afterProgress = { ...noFailures, waitingSince: undefined } as const;
