import { asText } from '#base/asText.ts';
import { isChunkLoadError, needsReload } from '#base/chunkReload.ts';
import { isRecord } from '#base/isRecord.ts';
import { traceIdOf } from '#base/traceId.ts';
import { HttpFailure } from '#transport/http/httpFailure.ts';
import { errorKindFromMessage } from './errorKinds.ts';

/** The JSON object with which the service describes an error: `code`, `commonCode`, `category`, `message`, `retry` … */
export type ApiErrorBody = Record<string, unknown>;

/** An error that the service reported within a job or an event. The functions below treat it like a failed request. */
export class ReportedFailure extends Error {
  override name = 'ReportedFailure';
  readonly response: { status?: number; data: ApiErrorBody | undefined };

  constructor(message: string, body?: ApiErrorBody, status?: number) {
    super(message);
    this.response = { status, data: body };
  }
}

export const isHttpError = (failure: unknown): failure is HttpFailure =>
  failure instanceof HttpFailure;

export function errorResponse(failure: unknown): Record<string, unknown> | undefined {
  const response = isRecord(failure) ? failure.response : undefined;
  return isRecord(response) ? response : undefined;
}

export function errorStatus(failure: unknown): number | undefined {
  const status = errorResponse(failure)?.status;
  return typeof status === 'number' ? status : undefined;
}

export function errorBody(failure: unknown): ApiErrorBody | undefined {
  const body = errorResponse(failure)?.data;
  return isRecord(body) ? body : undefined;
}

/** Returns the service's own code of the error, for example "RATE_LIMITED", or an empty text. */
export const errorCode = (failure: unknown): string => asText(errorBody(failure)?.code);

/** Returns the code that all services share, for example "COMMON_ERROR_CODE_NOT_FOUND", or an empty text. */
export const errorCommonCode = (failure: unknown): string => asText(errorBody(failure)?.commonCode);

/** Returns the category of the error, for example "ERROR_CATEGORY_CONFLICT", or an empty text. */
export const errorCategory = (failure: unknown): string => asText(errorBody(failure)?.category);

export function serverMessage(failure: unknown): string {
  const { message, error_message, error, reason } = errorBody(failure) ?? {};
  return [message, error_message, error, reason].map(asText).find((text) => text.trim()) ?? '';
}

export const errorTraceId = (failure: unknown): string =>
  traceIdOf(errorBody(failure), errorResponse(failure)?.headers);

/** Returns whether the service allows a retry, or undefined if it doesn't say. */
export function serverRetryHint(failure: unknown): boolean | undefined {
  const retry = errorBody(failure)?.retry;
  return isRecord(retry) && typeof retry.retryable === 'boolean' ? retry.retryable : undefined;
}

/** Returns how long the client should wait before a retry, in milliseconds, or 0 if the service doesn't say. */
export function serverRetryDelay(failure: unknown): number {
  const retry = errorBody(failure)?.retry;
  const delay = isRecord(retry) && isRecord(retry.delay) ? retry.delay.milliseconds : undefined;
  return typeof delay === 'number' ? delay : 0;
}

const hasStatus = (failure: unknown, ...statuses: number[]): boolean =>
  statuses.includes(errorStatus(failure) ?? 0);

/** Whether the error comes from the service, and not from a company's proxy or the sign-in page of a hotel. */
export const isServiceError = (failure: unknown): boolean =>
  failure instanceof ReportedFailure ||
  ['code', 'commonCode', 'category'].some((name) => errorBody(failure)?.[name]);

/** Whether the service itself has responded with one of these statuses. */
export const isRefusedWith = (failure: unknown, ...statuses: number[]): boolean =>
  hasStatus(failure, ...statuses) && isServiceError(failure);

const hasCommonCode = (failure: unknown, ...names: string[]): boolean =>
  names.some((name) => errorCommonCode(failure) === `COMMON_ERROR_CODE_${name}`);

const hasCategory = (failure: unknown, name: string): boolean =>
  errorCategory(failure) === `ERROR_CATEGORY_${name}`;

/**
 * Whether the work was cancelled on purpose. Check this first, because `isRetryableError` is true for cancelled work,
 * too.
 */
export const isAbortError = (failure: unknown): boolean =>
  isRecord(failure) &&
  (failure.name === 'AbortError' ||
    failure.code === 'ERR_CANCELED' ||
    failure.code === 'ABORT_ERR');

/** Whether the request got no response, for example because the device is offline. */
export const isNetworkFailure = (failure: unknown): boolean =>
  isRecord(failure) &&
  !errorResponse(failure) &&
  !needsReload(failure) &&
  (failure.code === 'ERR_NETWORK' ||
    isChunkLoadError(failure) ||
    errorKindFromMessage(asText(failure.message)) === 'network');

export const isQuotaError = (failure: unknown): boolean =>
  hasCommonCode(failure, 'QUOTA_EXCEEDED') ||
  [
    'DICTATION_QUOTA_EXCEEDED',
    'RECORDING_UPLOAD_QUOTA_EXCEEDED',
    'CONFERENCE_REPLAY_UPLOAD_QUOTA_EXCEEDED',
    'QUOTA_EXCEEDED',
  ].includes(errorCode(failure));

export const isRateLimitedError = (failure: unknown): boolean =>
  !isQuotaError(failure) &&
  (hasStatus(failure, 429) ||
    errorCode(failure) === 'RATE_LIMITED' ||
    hasCommonCode(failure, 'RATE_LIMITED') ||
    hasCategory(failure, 'RATE_LIMITED'));

export const isNotFoundError = (failure: unknown): boolean =>
  isRefusedWith(failure, 404) ||
  hasCommonCode(failure, 'NOT_FOUND') ||
  hasCategory(failure, 'NOT_FOUND');

/** Whether another user or device has changed or deleted the item. */
export const isOutdatedError = (failure: unknown): boolean =>
  isStaleEditError(failure) || isNotFoundError(failure);

/** Rethrows all errors except "not found". Used where another device may already have deleted the item. */
export function ignoreNotFound(failure: unknown): void {
  if (!isNotFoundError(failure)) throw failure;
}

/**
 * Whether the service doesn't have this endpoint. Errors of a gateway count, too, because a gateway may respond in
 * place of the service.
 */
export const isUnknownCall = (failure: unknown): boolean =>
  hasStatus(failure, 404, 501) ||
  hasCommonCode(failure, 'NOT_FOUND', 'UNIMPLEMENTED') ||
  ['NOT_FOUND', 'UNIMPLEMENTED'].some((name) => hasCategory(failure, name));

export const isForbiddenError = (failure: unknown): boolean =>
  isRefusedWith(failure, 403) || hasCommonCode(failure, 'PERMISSION_DENIED');

export const isInternalError = (failure: unknown): boolean =>
  hasStatus(failure, 500) || hasCommonCode(failure, 'INTERNAL_ERROR');

/** Whether the item is deleted, or the user has no access to it any more. */
export const isShutOut = (failure: unknown): boolean =>
  isNotFoundError(failure) || isForbiddenError(failure);

/** Whether an edit was refused because the item had changed since it was loaded. */
export const isStaleEditError = (failure: unknown): boolean =>
  hasStatus(failure, 409, 412) || hasCommonCode(failure, 'CONFLICT', 'PRECONDITION_FAILED');

/** Whether the idempotency key of a refused request belongs to an earlier request with other contents. */
export const isIdempotencyConflict = (failure: unknown): boolean =>
  hasCommonCode(failure, 'IDEMPOTENCY_CONFLICT');

export const isConnectorUnavailable = (failure: unknown): boolean =>
  ['CONNECTOR_NOT_CONNECTED', 'CONNECTOR_EXPIRED', 'CONNECTOR_APP_NOT_INSTALLED'].includes(
    errorCode(failure),
  );

/** Whether the same request may succeed a little later. */
export function isRetryableError(failure: unknown): boolean {
  if (isQuotaError(failure)) return false;
  if (!errorResponse(failure)) return true;
  return serverRetryHint(failure) ?? hasStatus(failure, 408, 429, 502, 503, 504);
}

/**
 * Whether the service has refused the request for good. After any other error, the service may have carried out the
 * request.
 */
export const isRefusal = (failure: unknown): boolean =>
  isServiceError(failure) && (errorStatus(failure) ?? 500) < 500 && !isRetryableError(failure);

/** Whether loading the account after a successful sign-in has failed for a temporary reason. */
export function isRetryableAfterSignIn(failure: unknown): boolean {
  if (!errorResponse(failure)) return isHttpError(failure);
  if (hasStatus(failure, 401, 403)) return false;
  if (
    hasCommonCode(failure, 'UNAUTHENTICATED', 'TOKEN_INVALID', 'TOKEN_EXPIRED', 'PERMISSION_DENIED')
  )
    return false;
  return hasStatus(failure, 408, 429) || (errorStatus(failure) ?? 0) >= 500;
}
