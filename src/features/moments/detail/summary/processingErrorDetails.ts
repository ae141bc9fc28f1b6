import type { ProcessingError } from '#transport/failures/errorDetail.ts';
import { toStepErrorInfo } from '#transport/failures/errorInfo.ts';

/** What the user reads of a failed processing, and what a support team needs of it. */
export function processingErrorDetails({ code, message, trace_id }: ProcessingError) {
  const parsed = message ? toStepErrorInfo(message) : undefined;
  const isReadable = parsed && (parsed.kind !== undefined || parsed.message === message);
  const lines = [code && `code: ${code}`, trace_id && `trace_id: ${trace_id}`, parsed?.diagnostics];
  return {
    message: isReadable ? parsed.message : undefined,
    diagnostics: lines.filter(Boolean).join('\n'),
  };
}
