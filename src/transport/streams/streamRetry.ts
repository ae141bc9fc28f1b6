import { backoffDelay } from '#base/backoffDelay.ts';

export const maxStreamRetries = 5;

/** Whether a retry may help. The codes mean an abnormal closure, a restart of the service, and "try again later". */
export const isRetryableCloseCode = (code: number): boolean => [1006, 1012, 1013].includes(code);

/** Returns a random delay of at most 1, 2, 4, 8 … 30 seconds, so that many clients don't reconnect at the same time. */
export const streamRetryDelay = (attempt: number): number => Math.random() * backoffDelay(attempt);
