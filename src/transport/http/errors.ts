import { needsReload } from './chunkReload.ts';
import {
  type ApiErrorKind,
  errorKindFromCategory,
  errorKindFromCommonCode,
  errorKindFromMessage,
  errorKindFromStatus,
  kindsWithStandardText,
} from './errorKinds.ts';
import { hooks } from './hooks.ts';
import { HttpFailure } from './httpFailure.ts';
import { isRecord } from './isRecord.ts';
import { currentPagePath, recordTrace, traceIdOf } from './traceRing.ts';

/** The JSON object that the service sends with a failure: `code`, `commonCode`, `category`, `message`, `retry` … */
export type ApiErrorBody = Record<string, unknown>;

export interface ErrorInfo {
  /** For the user, in the interface language. */
  message: string;
  kind?: ApiErrorKind;
  /** For whoever looks into the failure; the user can copy it. */
  diagnostics: string;
}

/** A failure that the service reported inside a job or an event. It is read like the failure of a call. */
export class ReportedFailure extends Error {
  override name = 'ReportedFailure';
  readonly response: { status?: number; data: ApiErrorBody | undefined };

  constructor(message: string, body?: ApiErrorBody, status?: number) {
    super(message);
    this.response = { status, data: body };
  }
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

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
export const errorCode = (failure: unknown): string => textOf(errorBody(failure)?.code);

/** The code that all services share, for example "COMMON_ERROR_CODE_NOT_FOUND", or the empty text. */
export const errorCommonCode = (failure: unknown): string => textOf(errorBody(failure)?.commonCode);

const errorCategory = (failure: unknown): string => textOf(errorBody(failure)?.category);

export function serverMessage(failure: unknown): string {
  const { message, error_message, error, reason } = errorBody(failure) ?? {};
  return [message, error_message, error, reason].map(textOf).find((text) => text.trim()) ?? '';
}

export const errorTraceId = (failure: unknown): string =>
  traceIdOf(errorBody(failure), errorResponse(failure)?.headers);

/** The service's own verdict on trying again, where it gives one. */
export function serverRetryHint(failure: unknown): boolean | undefined {
  const retry = errorBody(failure)?.retry;
  return isRecord(retry) && typeof retry.retryable === 'boolean' ? retry.retryable : undefined;
}

const hasStatus = (failure: unknown, ...statuses: number[]): boolean =>
  statuses.includes(errorStatus(failure) ?? 0);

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
  hasStatus(failure, 404) ||
  hasCommonCode(failure, 'NOT_FOUND') ||
  hasCategory(failure, 'NOT_FOUND');

export const isUnimplementedError = (failure: unknown): boolean =>
  hasStatus(failure, 501) ||
  hasCommonCode(failure, 'UNIMPLEMENTED') ||
  hasCategory(failure, 'UNIMPLEMENTED');

export const isForbiddenError = (failure: unknown): boolean =>
  hasStatus(failure, 403) || hasCommonCode(failure, 'PERMISSION_DENIED');

export const isInternalError = (failure: unknown): boolean =>
  hasStatus(failure, 500) || hasCommonCode(failure, 'INTERNAL_ERROR');

/** Whether an edit was refused because somebody else changed the same thing meanwhile. */
export const isStaleEditError = (failure: unknown): boolean =>
  hasStatus(failure, 409, 412) || hasCommonCode(failure, 'CONFLICT', 'PRECONDITION_FAILED');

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

const technicalWording =
  /\w(?:Request|Response)\.\w|caused by:|rpc error:|\bSQLSTATE\b|\bTraceback\b|\bvalue must\b/i;

/** Whether a text of the service can be shown as it is: Chinese for a Chinese reader, and not technical. */
export const showsServerMessage = (text: string): boolean =>
  !technicalWording.test(text) && /[\u3400-\u9fff]/.test(text) && hooks.language().startsWith('zh');

const wordsOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : textOf(failure);

const writeLines = (lines: Record<string, string | number | undefined>): string =>
  Object.entries(lines)
    .filter(([, value]) => value !== undefined && value !== '')
    .map(([label, value]) => `${label}: ${value}`)
    .join('\n');

const placeAndTime = () => ({ page: currentPagePath(), time: new Date().toISOString() });

/** Everything known about a failure, a line for each fact. */
export const describeApiError = (failure: unknown): string =>
  writeLines({
    status: errorStatus(failure),
    code: errorCode(failure),
    common_code: errorCommonCode(failure),
    category: errorCategory(failure),
    message:
      serverMessage(failure) ||
      (failure instanceof Error ? `${failure.name}: ${failure.message}` : textOf(failure)),
    trace_id: errorTraceId(failure),
    ...placeAndTime(),
  });

function standardText(kind: ApiErrorKind): string {
  if (kind === 'network') return hooks.translate('common.networkError');
  return hooks.translate(`errors.api.${kind === 'internal' ? 'server' : kind}`);
}

/** What to tell the user about a failure. `fallback` says what was tried, where that is clearer than the reason. */
export function toErrorInfo(failure: unknown, fallback?: string): ErrorInfo {
  const diagnostics = describeApiError(failure);
  const standard = (kind: ApiErrorKind) => ({ message: standardText(kind), kind, diagnostics });

  if (!errorResponse(failure)) {
    // The call itself was never made: a deployment has taken its module away.
    if (needsReload(failure)) return standard('missingModule');
    const words = wordsOf(failure);
    const kind = errorKindFromMessage(words);
    if (kind && (kind === 'network' || !fallback)) return standard(kind);
    const message = fallback || words || hooks.translate('errors.api.generic');
    return { message, kind, diagnostics };
  }

  const told = serverMessage(failure);
  if (isQuotaError(failure)) {
    const showsIt =
      (errorStatus(failure) ?? 0) < 500 &&
      !hasCommonCode(failure, 'INTERNAL_ERROR') &&
      showsServerMessage(told);
    return showsIt ? { message: told, kind: 'quota', diagnostics } : standard('quota');
  }
  const kind =
    errorKindFromCommonCode(errorCommonCode(failure)) ??
    errorKindFromCategory(errorCategory(failure)) ??
    errorKindFromMessage(told) ??
    errorKindFromStatus(errorStatus(failure));
  if (showsServerMessage(told)) return { message: told, kind, diagnostics };
  if (fallback && !kindsWithStandardText.has(kind)) return { message: fallback, kind, diagnostics };
  return standard(kind ?? 'internal');
}

export const errorMessage = (failure: unknown, fallback?: string): string =>
  toErrorInfo(failure, fallback).message;

/** The same for a step of a longer job, of which only a message is known. */
export function toStepErrorInfo(message: string): ErrorInfo {
  const diagnostics = writeLines({ message, ...placeAndTime() });
  if (showsServerMessage(message)) return { message, diagnostics };
  const kind = errorKindFromMessage(message);
  if (kind === 'timeout')
    return { message: hooks.translate('errors.api.stepTimeout'), kind, diagnostics };
  const saysNothing = kind === undefined || kind === 'notFound' || kind === 'cancelled';
  const text = saysNothing ? hooks.translate('errors.api.stepFailed') : standardText(kind);
  return { message: text, kind, diagnostics };
}

/** Remembers the trace id of a failure while the page lives, for a user who reports it. */
export const recordFailure = (failure: unknown): void =>
  recordTrace({
    trace_id: errorTraceId(failure),
    status: errorStatus(failure),
    code: errorCode(failure),
    message: errorMessage(failure),
  });
