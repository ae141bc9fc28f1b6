import { needsReload } from '#base/chunkReload.ts';
import { isForbiddenError, isNotFoundError } from '#transport/failures/errors.ts';
import { t } from '#texts/texts.ts';

export type LoadFailureKind = 'offline' | 'not-found' | 'locked' | 'load-failed';

interface LoadFailure {
  cause?: unknown;
  /** The text that a store kept of the failure. */
  error?: string | null;
  online: boolean;
}

/** Why something could not be loaded, as far as it matters to the user. */
export function loadFailureKind({ cause, error, online }: LoadFailure): LoadFailureKind {
  if (!online || isNetworkFailure(cause) || error === t('common.networkError')) return 'offline';
  if (isNotFoundError(cause)) return 'not-found';
  if (isForbiddenError(cause)) return 'locked';
  return 'load-failed';
}

export const isRetryableLoadFailure = (kind: LoadFailureKind): boolean =>
  kind === 'offline' || kind === 'load-failed';

/** Whether no answer came at all. */
export function isNetworkFailure(failure: unknown): boolean {
  if (typeof failure !== 'object' || failure === null || needsReload(failure)) return false;
  const { response, code, message } = failure as Record<string, unknown>;
  if (response) return false;
  return (
    code === 'ERR_NETWORK' ||
    /network error|failed to fetch|network request failed/i.test(String(message))
  );
}
