import { asText } from '#base/asText.ts';
import { isRecord } from '#base/isRecord.ts';

/** Thrown if the assistant of a session gives no answer. The message is shown to the user. */
export class ConferenceChatError extends Error {
  override name = 'ConferenceChatError';
  /** Error code of the service, or an empty string. */
  readonly code: string;
  readonly retryable: boolean;
  /** Set when the service has refused the request. */
  readonly response?: { status: number; data: unknown };

  constructor(
    message: string,
    { code = '', retryable = false, response }: Partial<Omit<ConferenceChatError, 'message'>> = {},
  ) {
    super(message);
    this.code = code;
    this.retryable = retryable;
    this.response = response;
  }
}

export async function refusedChat(answer: Response): Promise<ConferenceChatError> {
  const { status } = answer;
  const data: unknown = await answer.json().catch(() => null);
  const { message, code, retry } = isRecord(data) ? data : {};
  return new ConferenceChatError(
    asText(message).trim() ? asText(message) : `会议助手请求失败（${status}）`,
    {
      code: asText(code),
      retryable: isRecord(retry) && retry.retryable === true,
      response: { status, data },
    },
  );
}
