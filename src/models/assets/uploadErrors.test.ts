/*
 * Checks the pure decisions behind an upload: whether a failure is final, whether the queue is
 * full, whether a size fits and which MIME type a file gets. Tables pair each input with its
 * expected result, and nothing is sent.
 */
import { expect, test } from 'vitest';
import { ReportedFailure } from '#transport/failures/errors.ts';
import {
  assertDirectUploadSize,
  isPermanentUploadError,
  isUploadQueueFull,
  MAX_DIRECT_UPLOAD_BYTES,
  ObjectStoreRejection,
} from './uploadErrors.ts';
import { normalizeUploadMimeType } from './uploadMimeType.ts';

/**
 * The empty default body leaves the decision to the status, until a row adds a retry hint or a
 * code.
 */
const answer = (status: number, body = {}) => new ReportedFailure('refused', body, status);

// A retry hint outranks the status: 400 with `retryable: true` stays temporary, and 503 with
// `retryable: false` is permanent.
test.each<[unknown, boolean]>([
  [new ObjectStoreRejection('refused'), true],
  [new Error('Network Error'), false],
  ...[401, 403, 408, 429, 500].map((status) => [answer(status), false] as [unknown, boolean]),
  ...[400, 404, 409, 422].map((status) => [answer(status), true] as [unknown, boolean]),
  [answer(400, { retry: { retryable: true } }), false],
  [answer(503, { retry: { retryable: false } }), true],
])('knows whether a retry can succeed after %s', (failure, permanent) => {
  expect(isPermanentUploadError(failure)).toBe(permanent);
});

// Status 429 alone proves nothing. The quota code must be tested before `RESOURCE_EXHAUSTED`,
// because the second row carries both.
test.each([
  [answer(429, { commonCode: 'COMMON_ERROR_CODE_RATE_LIMITED' }), true],
  [
    answer(429, { commonCode: 'COMMON_ERROR_CODE_QUOTA_EXCEEDED', code: 'RESOURCE_EXHAUSTED' }),
    false,
  ],
  [answer(429, { code: 'RESOURCE_EXHAUSTED' }), true],
  [new Error('同时上传的文件不能超过 8 个'), true],
  [answer(429), false],
])('distinguishes too many parallel uploads from an exhausted quota', (failure, full) => {
  expect(isUploadQueueFull(failure)).toBe(full);
});

test('refuses a file above the size limit', () => {
  // The limit is inclusive: 209,715,200 bytes pass, one more throws.
  expect(() => assertDirectUploadSize(MAX_DIRECT_UPLOAD_BYTES)).not.toThrow();
  expect(() => assertDirectUploadSize(MAX_DIRECT_UPLOAD_BYTES + 1)).toThrow();
});

test.each([
  ['logo.svg', 'text/xml', 'image', 'image/svg+xml'],
  ['a.webm', 'audio/webm;codecs=opus', 'audio', 'audio/webm;codecs=opus'],
  ['notes.PDF', 'application/octet-stream', 'pdf', 'application/pdf'],
  ['photo', '', 'image', 'image/unknown'],
  ['photo.jpg', 'image/JPG', 'image', 'image/jpeg'],
  ['data', '', 'file', 'application/octet-stream'],
] as const)('finds the MIME type of %s declared as "%s"', (name, declared, kind, type) => {
  expect(normalizeUploadMimeType(name, declared, kind)).toBe(type);
});
