/*
 * Checks the decisions that callers base on a failure: whether to try again, and whether a refusal
 * really comes from the service.
 */
import { expect, test } from 'vitest';
import {
  isForbiddenError,
  isNotFoundError,
  isRefusal,
  isRetryableAfterSignIn,
  isRetryableError,
} from './errors.ts';
import { HttpFailure } from '#transport/http/httpFailure.ts';

const answered = (status: number, data?: unknown) => ({ response: { status, data } });

// The two results are for any request and for loading the account after a sign-in. The first
// follows the service's retry hint before the status, so a 503 marked as permanent isn't retried.
// The second ignores the hint and accepts any status from 500 up, unless a code rejects the token
// or the access.
test.each<[string, unknown, boolean, boolean]>([
  ['a timeout', new HttpFailure('timed out', 'ECONNABORTED'), true, true],
  ['an error of this client', new Error('no such thing'), true, false],
  ['a server error', answered(500), false, true],
  ['a temporary server error', answered(500, { retry: { retryable: true } }), true, true],
  ['a permanent server error', answered(503, { retry: { retryable: false } }), false, true],
  ['too many requests', answered(429), true, true],
  ['an exceeded quota', answered(429, { code: 'QUOTA_EXCEEDED' }), false, true],
  [
    'an expired token',
    answered(503, { commonCode: 'COMMON_ERROR_CODE_TOKEN_EXPIRED' }),
    true,
    false,
  ],
  ['a missing item', answered(404), false, false],
])('decides whether to retry after %s (case %#)', (_, failure, retryable, afterSignIn) => {
  expect(isRetryableError(failure)).toBe(retryable);
  expect(isRetryableAfterSignIn(failure)).toBe(afterSignIn);
});

// A body counts as the service's own if it has a code, a common code or a category. The numeric
// code 5 is enough, but a message alone isn't.
test.each<[string, unknown, boolean]>([
  ['the service', { code: 'GONE' }, true],
  ['a gateway of the service', { code: 5, message: 'Not Found' }, true],
  ['the page of a proxy', '<html><h1>Blocked</h1></html>', false],
  ['a proxy that speaks JSON', { message: 'Blocked' }, false],
])('accepts a refusal only if it comes from the service: %s', (_, body, counts) => {
  expect(isNotFoundError(answered(404, body))).toBe(counts);
  expect(isForbiddenError(answered(403, body))).toBe(counts);
  expect(isRefusal(answered(403, body))).toBe(counts);
});
