import type { ProcessingError } from '#transport/failures/errorDetail.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';

/** What the service could not finish, as a failure. The fallback stands in for a missing message. */
export function processingErrorToError(
  error: ProcessingError | undefined,
  fallback: string,
): ReportedFailure {
  if (!error) return new ReportedFailure(fallback);
  const { retryable, ...body } = error;
  return new ReportedFailure(error.message || fallback, { ...body, retry: { retryable } });
}
