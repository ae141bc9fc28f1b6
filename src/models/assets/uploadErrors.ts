import { t } from '#i18n/texts.ts';
import {
  errorCode,
  errorCommonCode,
  errorStatus,
  isServiceError,
  serverRetryHint,
} from '#transport/failures/errors.ts';

/** Thrown if a retry would fail as well. The message is shown to the user. */
export class PermanentUploadError extends Error {
  override name = 'PermanentUploadError';
}

/** Thrown if a file was sent, but the object store does not have it. A retry may succeed. */
export class UploadLostError extends Error {
  override name = 'UploadLostError';
  readonly retryable = true;
}

/** Thrown if the object store refuses a file, and would refuse it again. */
export class ObjectStoreRejection extends PermanentUploadError {}

const mebibyte = 1024 * 1024;

/** The largest file that can be uploaded as one object. */
export const MAX_DIRECT_UPLOAD_BYTES = 200 * mebibyte;

export function assertDirectUploadSize(size: number): void {
  if (size <= MAX_DIRECT_UPLOAD_BYTES) return;
  const maxMB = MAX_DIRECT_UPLOAD_BYTES / mebibyte;
  throw new PermanentUploadError(t('errors.directUploadTooLarge', { maxMB }));
}

export const isRetryableStatus = (status: number): boolean =>
  status === 408 || status === 429 || status >= 500;

/**
 * Whether the service refused an upload because the user sends too many files at once. Older versions of the service
 * say so only in the message.
 */
export function isUploadQueueFull(failure: unknown): boolean {
  const commonCode = errorCommonCode(failure);
  if (commonCode === 'COMMON_ERROR_CODE_RATE_LIMITED') return true;
  if (commonCode === 'COMMON_ERROR_CODE_QUOTA_EXCEEDED') return false;
  if (errorCode(failure) === 'RESOURCE_EXHAUSTED') return true;
  const message = failure instanceof Error ? failure.message : '';
  return /同时上传的文件.*(过多|不能超过\s*8\s*个)/s.test(message);
}

/** Whether an automatic retry would fail as well, so that only the user can start another attempt. */
export function isPermanentUploadError(failure: unknown): boolean {
  if (failure instanceof PermanentUploadError) return true;
  const retryable = serverRetryHint(failure);
  if (retryable !== undefined) return !retryable;
  const status = errorStatus(failure) ?? 0;
  const isFinal = status >= 400 && status < 500 && ![401, 403, 408, 429].includes(status);
  return isFinal && isServiceError(failure);
}

const automaticAttempts = 3;

export const autoRetryExhausted = (job: {
  permanentError: boolean;
  autoAttempts: number;
}): boolean => job.permanentError || job.autoAttempts >= automaticAttempts;
