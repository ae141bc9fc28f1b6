import { asText } from '#base/asText.ts';
import { needsReload } from '#base/chunkReload.ts';
import { currentLanguage } from '#i18n/languages.ts';
import { t } from '#i18n/texts.ts';
import {
  type ApiErrorKind,
  errorKindFromMessage,
  errorKindFromName,
  errorKindFromStatus,
  kindsWithStandardText,
} from './errorKinds.ts';
import {
  errorCategory,
  errorCode,
  errorCommonCode,
  errorResponse,
  errorStatus,
  errorTraceId,
  isInternalError,
  isNetworkFailure,
  isQuotaError,
  serverMessage,
  serverRetryDelay,
} from './errors.ts';
import { currentPagePath, recordTrace } from './traceRing.ts';

/** Texts about a failure. */
export interface ErrorInfo {
  /** The text for the user, in their language. */
  message: string;
  kind?: ApiErrorKind;
  /** Technical details, which the user can copy into a report. */
  diagnostics: string;
}

const technicalWording =
  /\w(?:Request|Response)\.\w|caused by:|rpc error:|\bSQLSTATE\b|\bTraceback\b|\bvalue must\b/i;

/**
 * Whether a text of the service can be shown as it is. The text must be Chinese and not technical, and the user must
 * read Chinese.
 */
export const showsServerMessage = (text: string): boolean =>
  !technicalWording.test(text) &&
  /[\u3400-\u9fff]/.test(text) &&
  currentLanguage().startsWith('zh');

const wordsOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : asText(failure);

const writeLines = (lines: Record<string, string | number | undefined>): string =>
  Object.entries(lines)
    .filter(([, value]) => value !== undefined && value !== '')
    .map(([label, value]) => `${label}: ${value}`)
    .join('\n');

const placeAndTime = () => ({ page: currentPagePath(), time: new Date().toISOString() });

/** Returns all known details of a failure, one on each line. */
export const describeApiError = (failure: unknown): string =>
  writeLines({
    status: errorStatus(failure),
    code: errorCode(failure),
    common_code: errorCommonCode(failure),
    category: errorCategory(failure),
    message:
      serverMessage(failure) ||
      (failure instanceof Error ? `${failure.name}: ${failure.message}` : asText(failure)),
    cause: failure instanceof Error && failure.cause ? wordsOf(failure.cause) : undefined,
    trace_id: errorTraceId(failure),
    ...placeAndTime(),
  });

function standardText(kind: ApiErrorKind): string {
  if (kind === 'network') return t('common.networkError');
  return t(`errors.api.${kind === 'internal' ? 'server' : kind}`);
}

const minuteMs = 60_000;

/** Returns a text about too many requests. If the user has to wait for a minute or more, the text names the time. */
function rateLimitText(failure: unknown): string {
  const delay = serverRetryDelay(failure);
  if (delay < minuteMs) return standardText('rateLimited');
  // The sign-in page loads this module, so don't import the functions for dates in any time zone.
  const time = new Date(Date.now() + delay + minuteMs).toTimeString().slice(0, 5);
  return t('errors.api.rateLimitedUntil', { time });
}

/**
 * Returns the texts about a failure. `fallback` says which action failed, and is shown if this is clearer than the
 * cause.
 */
export function toErrorInfo(failure: unknown, fallback?: string): ErrorInfo {
  const diagnostics = describeApiError(failure);
  const standard = (kind: ApiErrorKind) => ({
    message: kind === 'rateLimited' ? rateLimitText(failure) : standardText(kind),
    kind,
    diagnostics,
  });

  if (!errorResponse(failure)) {
    // A deployment has removed the module of the call, so no request was sent.
    if (needsReload(failure)) return standard('missingModule');
    const kind = isNetworkFailure(failure) ? 'network' : errorKindFromMessage(wordsOf(failure));
    if (kind && (kind === 'network' || !fallback)) return standard(kind);
    const message = fallback || wordsOf(failure) || t('errors.api.generic');
    return { message, kind, diagnostics };
  }

  const serviceText = serverMessage(failure);
  if (isQuotaError(failure)) {
    const showsIt =
      (errorStatus(failure) ?? 0) < 500 &&
      !isInternalError(failure) &&
      showsServerMessage(serviceText);
    return showsIt ? { message: serviceText, kind: 'quota', diagnostics } : standard('quota');
  }
  const kind =
    errorKindFromName(errorCommonCode(failure)) ??
    errorKindFromName(errorCategory(failure)) ??
    errorKindFromMessage(serviceText) ??
    errorKindFromStatus(errorStatus(failure));
  if (showsServerMessage(serviceText)) return { message: serviceText, kind, diagnostics };
  if (fallback && !kindsWithStandardText.has(kind)) return { message: fallback, kind, diagnostics };
  return standard(kind ?? 'internal');
}

export const errorMessage = (failure: unknown, fallback?: string): string =>
  toErrorInfo(failure, fallback).message;

/** Returns the texts about a failed step of a job. The service reports only a message for such a step. */
export function toStepErrorInfo(message: string): ErrorInfo {
  const diagnostics = writeLines({ message, ...placeAndTime() });
  if (showsServerMessage(message)) return { message, diagnostics };
  const kind = errorKindFromMessage(message);
  if (kind === 'timeout') return { message: t('errors.api.stepTimeout'), kind, diagnostics };
  const saysNothing = kind === undefined || kind === 'notFound' || kind === 'cancelled';
  const text = saysNothing ? t('errors.api.stepFailed') : standardText(kind);
  return { message: text, kind, diagnostics };
}

/** Stores the trace id of a failure until the page is closed, in case the user reports the failure. */
export const recordFailure = (failure: unknown): void =>
  recordTrace({
    trace_id: errorTraceId(failure),
    status: errorStatus(failure),
    code: errorCode(failure),
    message: errorMessage(failure),
  });
