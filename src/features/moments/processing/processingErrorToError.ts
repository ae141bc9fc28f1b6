import type { ProcessingError } from '#transport/failures/errorDetail.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';

/** What the service could not finish, as a failure. The fallback stands in for a missing message. */
export const processingErrorToError = (
  error: ProcessingError | undefined,
  fallback: string,
): ReportedFailure => new ReportedFailure(error?.message || fallback, error && { ...error });
