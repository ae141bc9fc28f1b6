import { backoffDelay } from '#base/backoffDelay.ts';
import { isNetworkFailure } from '#transport/failures/errors.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import type { Copy } from './copy.ts';

/** After so many tries, whose pauses are four minutes together, another way is taken. */
const mostTries = 8;

export const longestDelayMs = 300_000;
const firstPause = 2000;

type Retries = Pick<Copy, 'retryRound' | 'nextRetryAt' | 'waitingSince' | 'isUnanswered' | 'error'>;

/** Whether the service has answered for four minutes, and nothing has arrived. */
export const isStuck = ({ retryRound }: Pick<Retries, 'retryRound'>): boolean =>
  retryRound >= mostTries;

/** Whether the next try is due. It is, too, where the clock of the device was set back since: nobody waits for hours. */
export const isDue = ({ nextRetryAt = 0 }: Partial<Retries>, now: number): boolean =>
  nextRetryAt <= now || nextRetryAt > now + longestDelayMs;

/**
 * When to try again after another failure. A try before its time leaves the times as they were: what counts is how long
 * nothing has arrived, not how often that was tried.
 */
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

/** What to note after pieces have failed. A silent service does not say that another way would be better. */
export function nextRetry(
  retries: Retries,
  failure: unknown,
  isAnswered: boolean,
): Partial<Retries> {
  // The time of the silence does not count for what comes after it.
  const isSame = Boolean(retries.isUnanswered) !== isAnswered;
  const counted = isSame ? retries : { ...retries, retryRound: 0 };
  return {
    ...nextTry(counted, firstPause, isAnswered ? mostTries : mostTries - 1),
    isUnanswered: !isAnswered,
    error: isNetworkFailure(failure) ? undefined : uploadFailureMessage(failure),
  };
}

/** It goes another way from here on. */
export const noRetry = { retryRound: 0, nextRetryAt: undefined, error: undefined } as const;

/** Some of it has arrived. */
export const arrived = { ...noRetry, waitingSince: undefined } as const;
