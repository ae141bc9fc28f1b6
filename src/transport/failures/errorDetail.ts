import type { TranscriptWarning } from '#schema/agent/summary/v1/warning_pb.ts';
import { type ErrorDetail, ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { toJson } from '#schema/runtime.ts';
import type { ApiErrorBody } from './errors.ts';

/** Converts an error detail to the body of a failed response, as the functions in `errors.ts` expect it. */
export const errorBodyOf = (detail: ErrorDetail): ApiErrorBody =>
  toJson(ErrorDetailSchema, detail, { defaults: true });

/** Why the service failed to process something. */
export interface ProcessingError {
  code: string;
  message: string;
  retryable: boolean;
  trace_id: string;
}

export const mapErrorDetail = (detail?: ErrorDetail): ProcessingError | undefined =>
  detail && {
    code: detail.code,
    message: detail.message,
    retryable: detail.retry?.retryable ?? false,
    trace_id: detail.traceId,
  };

/** Why a part of a response is missing. */
export interface MomentWarning {
  code: string;
  metadata: Record<string, string>;
}

export const mapServiceWarnings = (warnings: readonly TranscriptWarning[]): MomentWarning[] =>
  warnings.map(({ code, metadata }) => ({ code, metadata }));
