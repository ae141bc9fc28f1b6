import { expect, test } from 'vitest';
import { isRetryableAfterSignIn, isRetryableError } from './errors.ts';
import { HttpFailure } from '#transport/http/httpFailure.ts';

const answered = (status: number, data?: object) => ({ response: { status, data } });

test.each<[string, unknown, boolean, boolean]>([
  ['a late answer', new HttpFailure('timed out', 'ECONNABORTED'), true, true],
  ['a fault of our own', new Error('no such thing'), true, false],
  ['a breakdown', answered(500), false, true],
  ['a breakdown that will pass', answered(500, { retry: { retryable: true } }), true, true],
  ['a final refusal', answered(503, { retry: { retryable: false } }), false, true],
  ['too many requests', answered(429), true, true],
  ['a used-up quota', answered(429, { code: 'QUOTA_EXCEEDED' }), false, true],
  ['a dead token', answered(503, { commonCode: 'COMMON_ERROR_CODE_TOKEN_EXPIRED' }), true, false],
  ['a missing thing', answered(404), false, false],
])('%s: worth another try %#', (_, failure, retryable, afterSignIn) => {
  expect(isRetryableError(failure)).toBe(retryable);
  expect(isRetryableAfterSignIn(failure)).toBe(afterSignIn);
});
