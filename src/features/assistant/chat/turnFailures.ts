import type { ErrorDetail } from '#schema/common/v1/error_pb.ts';
import { errorBodyOf } from '#transport/failures/errorDetail.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import {
  errorCode,
  errorTraceId,
  isNetworkFailure,
  isQuotaError,
  serverRetryHint,
} from '#transport/failures/errors.ts';
import { recordTrace } from '#transport/failures/traceRing.ts';
import { t } from '#texts/texts.ts';

class ReplyFailure extends Error {
  constructor(
    message: string,
    readonly response: { status: number; data?: unknown; headers?: Headers },
  ) {
    super(message);
  }
}

/** The service could not take the request now. */
export class ProfileChatRequestError extends ReplyFailure {
  override name = 'ProfileChatRequestError';
}

/** The service will not carry out this turn, also when it is sent again. */
export class ProfileChatTerminalError extends ReplyFailure {
  override name = 'ProfileChatTerminalError';
}

/** This client gave up. The message is for the user. */
export class ProfileChatClientError extends Error {
  override name = 'ProfileChatClientError';
}

export const turnInterrupted = () => new ProfileChatClientError(t('errors.profileChatInterrupted'));

/** Keeps the trace id, by which the service can find the failure again. */
function traced(failure: ReplyFailure): ReplyFailure {
  recordTrace({
    trace_id: errorTraceId(failure),
    status: failure.response.status,
    code: errorCode(failure),
    message: failure.message,
  });
  return failure;
}

/** The failure that a reply outside 200 to 299 stands for. */
export async function failureOfReply(reply: Response): Promise<Error> {
  const { status, headers } = reply;
  const data: unknown = await reply.json().catch(() => undefined);
  const response = { status, headers, data };
  const isRefusal = status >= 400 && status < 500 && status !== 408 && status !== 429;
  const Failure = isRefusal ? ProfileChatTerminalError : ProfileChatRequestError;
  return traced(new Failure(errorMessage({ response }), response));
}

/** The failure that an event of the turn reports. */
export function failureOfEvent(detail?: ErrorDetail): Error {
  const response = { status: 200, data: detail && errorBodyOf(detail) };
  const message = detail?.message || t('errors.profileChatFailed');
  return traced(new ProfileChatTerminalError(message, response));
}

/** What to tell the user about a turn that failed. */
export function chatErrorMessage(failure: unknown): string {
  if (failure instanceof ProfileChatClientError) return failure.message;
  const code = errorCode(failure);
  if (code === 'CONNECTOR_BOT_NOT_IN_CHAT') return t('assistant.failure.botNotInChat');
  if (code === 'CONNECTOR_APP_NOT_INSTALLED') return t('assistant.failure.appNotInstalled');
  if (failure instanceof ReplyFailure) return errorMessage(failure);
  return t(isNetworkFailure(failure) ? 'common.networkError' : 'common.operationFailed');
}

/** Whether the user may ask the same again. */
export const isRetryableChatError = (failure: unknown): boolean =>
  !isQuotaError(failure) && serverRetryHint(failure) !== false;

/** Whether the turn may still be going on, so that a new attempt must use its key. */
export const isNonTerminalChatError = (failure: unknown): boolean =>
  !(failure instanceof ProfileChatTerminalError);
