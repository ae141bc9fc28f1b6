/*
 * Runs a table of failures through isRecordingUploadRetryable and compares each verdict with the
 * expected one. Several rows carry two conflicting signals, so they also pin the order in which
 * the function looks at a failure's own flag, the service's hint, the error code and the status.
 */
import { expect, test } from 'vitest';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { ObjectStoreError } from '#models/assets/objectStoreError.ts';
import { isRecordingUploadRetryable, RecordingUploadRefusal } from './retryable.ts';

/**
 * Body fields such as `code` and `retry` sit next to the status, so a row can set them against
 * each other.
 */
const answered = (status: number, body: Record<string, unknown> = {}) =>
  new ReportedFailure('refused', body, status);

// Status 503 alone gives true, but with RECORDING_UPLOAD_INVALID_STATE it gives false, because
// fatal codes are checked before the status.
test.each<[string, unknown, boolean]>([
  ['a missing response', new TypeError('Failed to fetch'), true],
  ['a busy service', answered(503), true],
  ['a request that came too early', answered(425), true],
  ['a missing resource', answered(404), false],
  [
    'a segment that did not arrive',
    answered(400, { code: 'RECORDING_SEGMENT_UPLOAD_FAILED' }),
    true,
  ],
  [
    'an upload that the service has ended',
    answered(503, { code: 'RECORDING_UPLOAD_INVALID_STATE' }),
    false,
  ],
  [
    'an idempotency key of another request',
    answered(409, { commonCode: 'COMMON_ERROR_CODE_IDEMPOTENCY_CONFLICT' }),
    false,
  ],
  ['a response that asks for a retry', answered(404, { retry: { retryable: true } }), true],
  ['a busy object store', new ObjectStoreError('busy', 503), true],
  ['a refusal by the object store', new ObjectStoreError('forbidden', 403), false],
  [
    'a conflict that only the service can resolve',
    Object.assign(new ObjectStoreError('there', 409), { retryable: false }),
    false,
  ],
  ['a recording that can never be uploaded', new RecordingUploadRefusal('too long'), false],
])('decides whether to try again after %s', (_, failure, isRetryable) => {
  expect(isRecordingUploadRetryable(failure)).toBe(isRetryable);
});
