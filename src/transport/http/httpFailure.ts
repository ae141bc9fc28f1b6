import type { HttpRequest, HttpResponse } from './httpRequest.ts';

type FailureCode =
  | 'ERR_BAD_REQUEST'
  | 'ERR_BAD_RESPONSE'
  | 'ECONNABORTED'
  | 'ERR_NETWORK'
  | 'ERR_CANCELED';

/** The error of every failed request. Other code compares the messages, so don't change them. */
export class HttpFailure extends Error {
  override name = 'HttpFailure';

  constructor(
    message: string,
    /** ERR_BAD_RESPONSE is an error of the service, ECONNABORTED a timeout. */
    readonly code: FailureCode,
    readonly request?: HttpRequest,
    /** Undefined if there was no response. */
    readonly response?: HttpResponse,
  ) {
    super(message);
  }
}

/** Returns the error of a request whose session has ended. */
export const sessionChanged = (): HttpFailure => new HttpFailure('Session changed', 'ERR_CANCELED');
