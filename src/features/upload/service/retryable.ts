import { backoffDelay } from '#base/backoffDelay.ts';
import { needsReload } from '#base/chunkReload.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { isRecord } from '#base/isRecord.ts';
import { retry } from '#base/retry.ts';
import {
  errorCode,
  errorStatus,
  isAbortError,
  isIdempotencyConflict,
  isNetworkFailure,
  isServiceError,
  serverRetryHint,
} from '#transport/failures/errors.ts';
import { ObjectStoreError } from '#models/assets/objectStoreError.ts';
import { UploadLostError } from '#models/assets/uploadErrors.ts';

/** Another try would fail the same way. */
export class RecordingUploadRefusal extends Error {
  override name = 'RecordingUploadRefusal';
  readonly retryable = false;
}

/** The service will never take this upload, whatever is sent. */
const fatalCodes = [
  'RECORDING_UPLOAD_NOT_FOUND',
  'RECORDING_UPLOAD_CONFLICT',
  'RECORDING_UPLOAD_INVALID_STATE',
  'RECORDING_SEGMENT_INVALID',
  'RECORDING_TIMELINE_INVALID',
];

export const isFatalForUpload = (failure: unknown): boolean =>
  fatalCodes.includes(errorCode(failure));

/** Whether there is no upload left that could be ended. */
export const isUploadGone = (failure: unknown): boolean =>
  ['RECORDING_UPLOAD_NOT_FOUND', 'RECORDING_UPLOAD_INVALID_STATE'].includes(errorCode(failure));

/** What was sent does not belong to what it names: the same would be refused again. */
const isMismatch = (failure: unknown): boolean =>
  errorCode(failure) === 'RECORDING_SEGMENT_OBJECT_NOT_FOUND' || isIdempotencyConflict(failure);

const statusOf = (failure: unknown) =>
  failure instanceof ObjectStoreError ? failure.status : errorStatus(failure);

/** Whether the same step may succeed a little later. */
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

/** Whether the next try may do better by itself, as the network, the service, the disk or an outdated page has failed. */
export const mayPassLater = (failure: unknown): boolean =>
  isNetworkFailure(failure) ||
  needsReload(failure) ||
  isDiskFull(failure) ||
  failure instanceof UploadLostError ||
  (statusOf(failure) !== undefined && isRecordingUploadRetryable(failure));

const mayPass = (failure: unknown): boolean =>
  navigator.onLine && !isAbortError(failure) && isRecordingUploadRetryable(failure);

/** Tries up to three times. What still fails then waits for the next pass of the upload. */
export const whileRetryable = <Result>(
  step: () => Promise<Result>,
  signal?: AbortSignal,
): Promise<Result> =>
  retry(
    step,
    (failure, attempt) => (attempt < 2 && mayPass(failure) ? backoffDelay(attempt) : undefined),
    signal,
  );
