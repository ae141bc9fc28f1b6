import { t } from '#i18n/texts.ts';
import type { ErrorDetail } from '#schema/common/v1/error_pb.ts';
import { errorBodyOf } from '#transport/failures/errorDetail.ts';
import { describeApiError, errorMessage, recordFailure } from '#transport/failures/errorInfo.ts';
import {
  errorCode,
  errorResponse,
  errorStatus,
  isConnectorUnavailable,
  isNetworkFailure,
  isQuotaError,
  isRetryableError,
  ReportedFailure,
  serverRetryHint,
} from '#transport/failures/errors.ts';
import type { ChatFailure } from '../threads/thread.ts';

/** Thrown if the client gives up on a turn. The message is shown to the user. */
export class ProfileChatClientError extends Error {
  override name = 'ProfileChatClientError';
}

export const turnInterrupted = () => new ProfileChatClientError(t('errors.profileChatInterrupted'));

/** Creates an error from the event that reports a failed turn. */
export function failureOfEvent(detail?: ErrorDetail): Error {
  const message = detail?.message || t('errors.profileChatFailed');
  const failure = new ReportedFailure(message, detail && errorBodyOf(detail), 200);
  recordFailure(failure);
  return failure;
}

/** Returns the error message for a failed turn, or for a thread that couldn't be loaded. */
export function chatErrorMessage(failure: unknown): string {
  if (failure instanceof ProfileChatClientError) return failure.message;
  const code = errorCode(failure);
  if (code === 'CONNECTOR_NOT_CONNECTED') return t('assistant.failure.notConnected');
  if (code === 'CONNECTOR_EXPIRED') return t('assistant.failure.connectionExpired');
  if (code === 'CONNECTOR_BOT_NOT_IN_CHAT') return t('assistant.failure.botNotInChat');
  if (code === 'CONNECTOR_APP_NOT_INSTALLED') return t('assistant.failure.appNotInstalled');
  if (code === 'PROJECT_NOT_FOUND') return t('projects.errors.notFound');
  const isExplained = errorResponse(failure) || isNetworkFailure(failure);
  return isExplained ? errorMessage(failure) : t('common.operationFailed');
}

function remedyOf(failure: unknown): ChatFailure['remedy'] {
  if (isConnectorUnavailable(failure)) return 'connect';
  return isQuotaError(failure) || serverRetryHint(failure) === false ? undefined : 'retry';
}

export const chatFailureOf = (failure: unknown): ChatFailure => ({
  message: chatErrorMessage(failure),
  diagnostics: describeApiError(failure),
  remedy: remedyOf(failure),
});

/** Whether the service may still be working on the turn. In that case, a retry must use the same key. */
export function isNonTerminalChatError(failure: unknown): boolean {
  const status = errorStatus(failure);
  return status === undefined || status >= 500 || status === 408 || status === 429;
}

/** Whether the service was too busy to accept the turn, so that a later retry can succeed. */
export const isServiceBusy = (failure: unknown): boolean =>
  errorStatus(failure) !== undefined &&
  isNonTerminalChatError(failure) &&
  isRetryableError(failure);
