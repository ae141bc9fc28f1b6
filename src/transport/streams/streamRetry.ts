import { backoffDelay } from '#base/backoffDelay.ts';

export const maxStreamRetries = 5;

/** Abnormal closure, service restart, try again later. */
export const isRetryableCloseCode = (code: number): boolean => [1006, 1012, 1013].includes(code);

/** A random wait below 1, 2, 4, 8 … seconds, at most 30, so that many clients do not come back at once. */
export const streamRetryDelay = (attempt: number): number => Math.random() * backoffDelay(attempt);
