import type { Moment } from '#models/moments/moment.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import {
  errorCode,
  errorTraceId,
  isRetryableError,
  serverMessage,
} from '#transport/failures/errors.ts';
import { replaceMoment } from '../store/applyMomentDetail.ts';
import { type MomentState, openDetail } from '../store/state.ts';

/**
 * Adds a failure to the moment as its processing error. A failure without a trace id is ignored, because the service
 * can't look up its cause.
 */
export function withFailureDiagnostics(moment: Moment, failure: unknown): Moment {
  const trace_id = errorTraceId(failure);
  if (!trace_id) return moment;
  const processing_error = {
    code: moment.processing_error?.code || errorCode(failure),
    message: serverMessage(failure) || errorMessage(failure),
    retryable: isRetryableError(failure),
    trace_id,
  };
  return { ...moment, processing_error };
}

/** Shows a failed processing at the moment, both in the timeline and on its page. */
export function showProcessingFailure(
  state: MomentState,
  momentId: number,
  failure: unknown,
): Partial<MomentState> {
  const { moments } = state;
  const open = openDetail(state, momentId);
  const row = moments.find(({ id }) => id === momentId);
  return {
    moments: row ? replaceMoment(moments, withFailureDiagnostics(row, failure)) : moments,
    ...(open && {
      currentDetail: { ...open, moment: withFailureDiagnostics(open.moment, failure) },
    }),
  };
}
