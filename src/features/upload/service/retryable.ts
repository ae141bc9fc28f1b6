import { backoffDelay } from '#base/backoffDelay.ts';
import { needsReload } from '#base/chunkReload.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { isRecord } from '#base/isRecord.ts';
import { retry } from '#base/retry.ts';
import { ObjectStoreError } from '#models/assets/objectStoreError.ts';
import { UploadLostError } from '#models/assets/uploadErrors.ts';
import {
  errorCode,
  errorStatus,
  isAbortError,
  isIdempotencyConflict,
  isNetworkFailure,
  isServiceError,
  serverRetryHint,
} from '#transport/failures/errors.ts';

/** Thrown if another attempt would fail in the same way. */
export class RecordingUploadRefusal extends Error {
  override name = 'RecordingUploadRefusal';
  readonly retryable = false;
}

/** Error codes after which the service will never accept this upload. */
const fatalCodes = [
  'RECORDING_UPLOAD_NOT_FOUND',
  'RECORDING_UPLOAD_CONFLICT',
  'RECORDING_UPLOAD_INVALID_STATE',
  'RECORDING_SEGMENT_INVALID',
  'RECORDING_TIMELINE_INVALID',
];

export const isFatalForUpload = (failure: unknown): boolean =>
  fatalCodes.includes(errorCode(failure));

/** Whether the upload doesn't exist any more, so that it needn't be aborted. */
export const isUploadGone = (failure: unknown): boolean =>
  ['RECORDING_UPLOAD_NOT_FOUND', 'RECORDING_UPLOAD_INVALID_STATE'].includes(errorCode(failure));

/** Whether a request was refused because it doesn't match an earlier request or upload. */
const isMismatch = (failure: unknown): boolean =>
  errorCode(failure) === 'RECORDING_SEGMENT_OBJECT_NOT_FOUND' || isIdempotencyConflict(failure);

const statusOf = (failure: unknown) =>
  failure instanceof ObjectStoreError ? failure.status : errorStatus(failure);

/** Whether the same request may succeed later. An unknown error counts as temporary. */
export function isRecordingUploadRetryable(failure: unknown): boolean {
  if (isRecord(failure) && typeof failure.retryable === 'boolean') return failure.retryable;
  const hint = serverRetryHint(failure);
  if (hint !== undefined) return hint;
  if (isFatalForUpload(failure) || isMismatch(failure)) return false;
  const status = statusOf(failure);
  if (status === undefined || [408, 409, 425, 429].includes(status) || status >= 500) return true;
  if (!(failure instanceof ObjectStoreError || isServiceError(failure))) return true;
  return errorCode(failure) === 'RECORDING_SEGMENT_UPLOAD_FAILED';
}

/** Whether a later attempt may succeed without the user's help. An unknown error counts as permanent. */
export const mayPassLater = (failure: unknown): boolean =>
  isNetworkFailure(failure) ||
  needsReload(failure) ||
  isDiskFull(failure) ||
  failure instanceof UploadLostError ||
  (statusOf(failure) !== undefined && isRecordingUploadRetryable(failure));

/** Makes up to three attempts. If all fail, the next delivery of the recording tries again. */
export const whileRetryable = <Result>(
  step: () => Promise<Result>,
  signal?: AbortSignal,
): Promise<Result> =>
  retry(
    step,
    (failure, attempt) => {
      if (attempt === 2 || !navigator.onLine || isAbortError(failure)) return undefined;
      return isRecordingUploadRetryable(failure) ? backoffDelay(attempt) : undefined;
    },
    signal,
  );
