import { isForbiddenError, isNetworkFailure, isNotFoundError } from '#transport/failures/errors.ts';

export type LoadFailureKind = 'offline' | 'not-found' | 'locked' | 'load-failed';

interface LoadFailure {
  cause?: unknown;
  online: boolean;
}

/** Returns why something could not be loaded, as far as the difference matters to the user. */
export function loadFailureKind({ cause, online }: LoadFailure): LoadFailureKind {
  if (!online || isNetworkFailure(cause)) return 'offline';
  if (isNotFoundError(cause)) return 'not-found';
  if (isForbiddenError(cause)) return 'locked';
  return 'load-failed';
}

export const isRetryableLoadFailure = (kind: LoadFailureKind): boolean =>
  kind === 'offline' || kind === 'load-failed';
