import type { HttpAnswer, HttpRequest } from './httpRequest.ts';

type FailureCode =
  | 'ERR_BAD_REQUEST'
  | 'ERR_BAD_RESPONSE'
  | 'ECONNABORTED'
  | 'ERR_NETWORK'
  | 'ERR_CANCELED';

/** What every failed call of an HTTP client fails with. Its texts tell one kind from another, so they stay as they are. */
export class HttpFailure extends Error {
  override name = 'HttpFailure';

  constructor(
    message: string,
    /** ERR_BAD_RESPONSE is a breakdown of the service, ECONNABORTED the end of the time. */
    readonly code: FailureCode,
    readonly request?: HttpRequest,
    /** Only when the service answered. */
    readonly response?: HttpAnswer,
  ) {
    super(message);
  }
}

/** What becomes of a call whose session has ended. */
export const sessionChanged = (): HttpFailure => new HttpFailure('Session changed', 'ERR_CANCELED');
