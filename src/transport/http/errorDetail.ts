/*
 * Converts error details and transcript warnings from schema messages into plain objects.
 */
import type { TranscriptWarning } from '#schema/agent/summary/v1/warning_pb.ts';
import { type ErrorDetail, ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { toJson } from '#schema/runtime.ts';
import type { ApiErrorBody } from './errors.ts';

/** The detail as the body of a failed call, for the readers of `errors.ts`. */
export const errorBodyOf = (detail: ErrorDetail): ApiErrorBody =>
  toJson(ErrorDetailSchema, detail, { defaults: true });

/**
 * Without a detail, the result is undefined. A detail without `retry` counts as not retryable.
 */
export const mapErrorDetail = (detail?: ErrorDetail) =>
  detail && {
    code: detail.code,
    message: detail.message,
    retryable: detail.retry?.retryable ?? false,
    trace_id: detail.traceId,
  };

/**
 * Copies two fields, so anything else on a warning message is dropped.
 */
export const mapServiceWarnings = (warnings: readonly TranscriptWarning[]) =>
  warnings.map(({ code, metadata }) => ({ code, metadata }));
