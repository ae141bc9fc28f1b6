import { expect, test } from 'vitest';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { ObjectStoreError } from '#models/assets/objectStoreError.ts';
import { isRecordingUploadRetryable, RecordingUploadRefusal } from './retryable.ts';

const answered = (status: number, body: Record<string, unknown> = {}) =>
  new ReportedFailure('refused', body, status);

test.each<[string, unknown, boolean]>([
  ['no answer', new TypeError('Failed to fetch'), true],
  ['a busy service', answered(503), true],
  ['an early request', answered(425), true],
  ['a missing thing', answered(404), false],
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
  ['what the service says itself', answered(404, { retry: { retryable: true } }), true],
  ['a busy object store', new ObjectStoreError('busy', 503), true],
  ['an object store that refuses', new ObjectStoreError('forbidden', 403), false],
  [
    'a conflict that only the service can judge',
    Object.assign(new ObjectStoreError('there', 409), { retryable: false }),
    false,
  ],
  ['a recording that can never be sent so', new RecordingUploadRefusal('too long'), false],
])('%s', (_, failure, isRetryable) => {
  expect(isRecordingUploadRetryable(failure)).toBe(isRetryable);
});
