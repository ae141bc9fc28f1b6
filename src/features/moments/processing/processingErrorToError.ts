import type { ProcessingError } from '#transport/failures/errorDetail.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';

/**
 * Converts an error that the service has stored for a moment or run into one that can be thrown. `fallback` replaces a
 * missing message.
 */
export function processingErrorToError(
  error: ProcessingError | undefined,
  fallback: string,
): ReportedFailure {
  if (!error) return new ReportedFailure(fallback);
  const { retryable, ...body } = error;
  return new ReportedFailure(error.message || fallback, { ...body, retry: { retryable } });
}
