import { t } from '#i18n/texts.ts';
import {
  errorCode,
  errorCommonCode,
  errorStatus,
  isServiceError,
  serverRetryHint,
} from '#transport/failures/errors.ts';

/** Another try would fail the same way. The message is for the user. */
export class PermanentUploadError extends Error {
  override name = 'PermanentUploadError';
}

/** The file has left this device, and arrived nowhere: the next try may do better. */
export class UploadLostError extends Error {
  override name = 'UploadLostError';
  readonly retryable = true;
}

/** The object store refused the file, and would refuse it again. */
export class ObjectStoreRejection extends PermanentUploadError {}

const mebibyte = 1024 * 1024;

/** The longest file that is sent as one object. */
export const MAX_DIRECT_UPLOAD_BYTES = 200 * mebibyte;

export function assertDirectUploadSize(size: number): void {
  if (size <= MAX_DIRECT_UPLOAD_BYTES) return;
  const maxMB = MAX_DIRECT_UPLOAD_BYTES / mebibyte;
  throw new PermanentUploadError(t('errors.directUploadTooLarge', { maxMB }));
}

export const isRetryableStatus = (status: number): boolean =>
  status === 408 || status === 429 || status >= 500;

/** Whether this user sends too many files at once, so that waiting helps. Older services say it in words only. */
export function isUploadQueueFull(failure: unknown): boolean {
  const commonCode = errorCommonCode(failure);
  if (commonCode === 'COMMON_ERROR_CODE_RATE_LIMITED') return true;
  if (commonCode === 'COMMON_ERROR_CODE_QUOTA_EXCEEDED') return false;
  if (errorCode(failure) === 'RESOURCE_EXHAUSTED') return true;
  const message = failure instanceof Error ? failure.message : '';
  return /同时上传的文件.*(过多|不能超过\s*8\s*个)/s.test(message);
}

/** Whether only the user can decide to try again. */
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
