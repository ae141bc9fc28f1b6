import { HttpFailure } from '#transport/http/httpFailure.ts';
import { isChunkLoadError, needsReload } from '#base/chunkReload.ts';
import { isRecord } from '#base/isRecord.ts';
import { asText } from '#base/asText.ts';
import { traceIdOf } from '#base/traceId.ts';
import { errorKindFromMessage } from './errorKinds.ts';

/** The JSON object that the service sends with a failure: `code`, `commonCode`, `category`, `message`, `retry` … */
export type ApiErrorBody = Record<string, unknown>;

/** A failure that the service reported inside a job or an event. It is read like the failure of a call. */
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

/** The service's own code of the failure, for example "RATE_LIMITED", or the empty text. */
export const errorCode = (failure: unknown): string => asText(errorBody(failure)?.code);

/** The code that all services share, for example "COMMON_ERROR_CODE_NOT_FOUND", or the empty text. */
export const errorCommonCode = (failure: unknown): string => asText(errorBody(failure)?.commonCode);

/** The broader class of the code, for example "ERROR_CATEGORY_CONFLICT", or the empty text. */
export const errorCategory = (failure: unknown): string => asText(errorBody(failure)?.category);

export function serverMessage(failure: unknown): string {
  const { message, error_message, error, reason } = errorBody(failure) ?? {};
  return [message, error_message, error, reason].map(asText).find((text) => text.trim()) ?? '';
}

export const errorTraceId = (failure: unknown): string =>
  traceIdOf(errorBody(failure), errorResponse(failure)?.headers);

/** The service's own verdict on trying again, where it gives one. */
export function serverRetryHint(failure: unknown): boolean | undefined {
  const retry = errorBody(failure)?.retry;
  return isRecord(retry) && typeof retry.retryable === 'boolean' ? retry.retryable : undefined;
}

/** How long to wait before trying again, in milliseconds, where the service says so. */
export function serverRetryDelay(failure: unknown): number {
  const retry = errorBody(failure)?.retry;
  const delay = isRecord(retry) && isRecord(retry.delay) ? retry.delay.milliseconds : undefined;
  return typeof delay === 'number' ? delay : 0;
}

const hasStatus = (failure: unknown, ...statuses: number[]): boolean =>
  statuses.includes(errorStatus(failure) ?? 0);

/**
 * Whether the service itself has reported the failure. The proxy of a company and the sign-in page of a hotel refuse with
 * the same statuses, which says nothing about what was asked for.
 */
export const isServiceError = (failure: unknown): boolean =>
  failure instanceof ReportedFailure ||
  ['code', 'commonCode', 'category'].some((name) => errorBody(failure)?.[name]);

/** Whether the service itself has answered with one of these statuses. */
export const isRefusedWith = (failure: unknown, ...statuses: number[]): boolean =>
  hasStatus(failure, ...statuses) && isServiceError(failure);

const hasCommonCode = (failure: unknown, ...names: string[]): boolean =>
  names.some((name) => errorCommonCode(failure) === `COMMON_ERROR_CODE_${name}`);

const hasCategory = (failure: unknown, name: string): boolean =>
  errorCategory(failure) === `ERROR_CATEGORY_${name}`;

/** Whether somebody stopped the work on purpose. Ask this first: `isRetryableError` holds for cancellations too. */
export const isAbortError = (failure: unknown): boolean =>
  isRecord(failure) &&
  (failure.name === 'AbortError' ||
    failure.code === 'ERR_CANCELED' ||
    failure.code === 'ABORT_ERR');

/** Whether no answer came at all. Each mobile shell words a lost connection in its own way, but the code is the same. */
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

/** Somebody else has changed it meanwhile, or deleted it. */
export const isOutdatedError = (failure: unknown): boolean =>
  isStaleEditError(failure) || isNotFoundError(failure);

/** For a deletion: another device may have been faster. */
export function ignoreNotFound(failure: unknown): void {
  if (!isNotFoundError(failure)) throw failure;
}

/** Whether the service has no such call: nothing of it stands at the address, and whoever answers has other words. */
export const isUnknownCall = (failure: unknown): boolean =>
  hasStatus(failure, 404, 501) ||
  hasCommonCode(failure, 'NOT_FOUND', 'UNIMPLEMENTED') ||
  ['NOT_FOUND', 'UNIMPLEMENTED'].some((name) => hasCategory(failure, name));

export const isForbiddenError = (failure: unknown): boolean =>
  isRefusedWith(failure, 403) || hasCommonCode(failure, 'PERMISSION_DENIED');

export const isInternalError = (failure: unknown): boolean =>
  hasStatus(failure, 500) || hasCommonCode(failure, 'INTERNAL_ERROR');

/** What was asked for is deleted, or its user is no longer let in. */
export const isShutOut = (failure: unknown): boolean =>
  isNotFoundError(failure) || isForbiddenError(failure);

/** Whether an edit was refused because somebody else changed the same thing meanwhile. */
export const isStaleEditError = (failure: unknown): boolean =>
  hasStatus(failure, 409, 412) || hasCommonCode(failure, 'CONFLICT', 'PRECONDITION_FAILED');

/** Whether the service refused a request because its idempotency key belongs to an earlier request with other contents. */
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

/** Whether the service has said no, and would say so again. After any other failure it may have done what was asked. */
export const isRefusal = (failure: unknown): boolean =>
  isServiceError(failure) && (errorStatus(failure) ?? 500) < 500 && !isRetryableError(failure);

/** Whether a user who just signed in is, and only the loading of the account failed for a passing reason. */
export function isRetryableAfterSignIn(failure: unknown): boolean {
  if (!errorResponse(failure)) return isHttpError(failure);
  if (hasStatus(failure, 401, 403)) return false;
  if (
    hasCommonCode(failure, 'UNAUTHENTICATED', 'TOKEN_INVALID', 'TOKEN_EXPIRED', 'PERMISSION_DENIED')
  )
    return false;
  return hasStatus(failure, 408, 429) || (errorStatus(failure) ?? 0) >= 500;
}
