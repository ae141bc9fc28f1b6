/*
 * Translates a caught failure into the fields that a chat shows: message, diagnostics, and whether
 * a retry makes sense.
 */
import { describeApiError } from '#transport/failures/errorInfo.ts';
import { isConnectorUnavailable, isQuotaError } from '#transport/failures/errors.ts';
import type { ChatFailure } from '../threads/thread.ts';
import { chatErrorMessage, isRetryableChatError } from './turnFailures.ts';

/**
 * The last two flags are true or undefined, never false, so they match `noChatFailure` when they
 * don't apply.
 */
export const chatFailureOf = (failure: unknown): ChatFailure => ({
  chatError: chatErrorMessage(failure),
  chatErrorDiagnostics: describeApiError(failure),
  chatErrorRetryable: isRetryableChatError(failure),
  chatErrorQuota: isQuotaError(failure) || undefined,
  chatErrorConnector: isConnectorUnavailable(failure) || undefined,
});

/**
 * Names each field explicitly, so that spreading this object over a state overwrites an earlier
 * failure.
 */
export const noChatFailure: ChatFailure = {
  chatError: undefined,
  chatErrorDiagnostics: undefined,
  chatErrorRetryable: undefined,
  chatErrorQuota: undefined,
  chatErrorConnector: undefined,
};
