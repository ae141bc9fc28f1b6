/*
 * Reduces failures of many kinds to short codes, so that statistics can group them.
 */
import { asText } from '#base/asText.ts';
import { errorCode, errorStatus, isNetworkFailure } from '#transport/failures/errors.ts';

const codesOfStatus: Record<number, string> = {
  400: 'bad_request',
  401: 'unauthorized',
  404: 'not_found',
  409: 'failed_precondition',
  412: 'failed_precondition',
  429: 'rate_limited',
};

const codesOfClient: Record<string, string> = {
  ECONNABORTED: 'network',
  ETIMEDOUT: 'network',
  ERR_BAD_RESPONSE: 'invalid_response',
};

/** Returns the cause of a failure as a short code, for statistics. */
export function behaviorCodeOf(failure: unknown): string {
  // The fallback object is needed because destructuring null or undefined throws. Below, the first
  // code that isn't empty wins.
  const { behaviorCode, code } = (failure ?? {}) as Record<string, unknown>;
  return (
    errorCode(failure) ||
    asText(behaviorCode) ||
    codesOfStatus[errorStatus(failure) ?? 0] ||
    codesOfClient[String(code)] ||
    (isNetworkFailure(failure) && 'network') ||
    'client_error'
  );
}

/**
 * " Rate-Limit! " becomes "rate_limit". Text without a usable character, such as "!!!", becomes
 * "client_error".
 */
export const normalizedCode = (code: string): string =>
  code
    .trim()
    .toLowerCase()
    .replaceAll(/[^a-z0-9_]+/g, '_')
    .replaceAll(/^_+|_+$/g, '')
    .slice(0, 64) || 'client_error';
