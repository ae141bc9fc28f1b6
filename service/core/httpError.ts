const kinds: Record<number, [commonCode: string, category: string]> = {
  400: ['INVALID_ARGUMENT', 'INVALID_ARGUMENT'],
  401: ['UNAUTHENTICATED', 'UNAUTHENTICATED'],
  403: ['PERMISSION_DENIED', 'PERMISSION_DENIED'],
  404: ['NOT_FOUND', 'NOT_FOUND'],
  409: ['CONFLICT', 'CONFLICT'],
  410: ['NOT_FOUND', 'NOT_FOUND'],
  412: ['PRECONDITION_FAILED', 'FAILED_PRECONDITION'],
  413: ['INVALID_ARGUMENT', 'INVALID_ARGUMENT'],
  429: ['RATE_LIMITED', 'RATE_LIMITED'],
  500: ['INTERNAL_ERROR', 'INTERNAL'],
  501: ['UNIMPLEMENTED', 'UNIMPLEMENTED'],
  503: ['UNAVAILABLE', 'UNAVAILABLE'],
};

/** An error response. Controllers throw it. */
export class HttpError extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly metadata?: Record<string, string>,
  ) {
    super(message);
  }

  body(traceId: string) {
    const [commonCode, category] = kinds[this.status] ?? ['INTERNAL_ERROR', 'INTERNAL'];
    return {
      code: this.code,
      message: this.message,
      commonCode: `COMMON_ERROR_CODE_${commonCode}`,
      category: `ERROR_CATEGORY_${category}`,
      metadata: this.metadata,
      traceId,
    };
  }
}

/**
 * Thrown if the chosen name is already taken. Clients handle this differently from a conflict between two edits,
 * because the user can choose another name.
 */
export class AlreadyExists extends HttpError {
  constructor(code: string, message: string) {
    super(409, code, message);
  }

  override body(traceId: string) {
    return {
      ...super.body(traceId),
      commonCode: 'COMMON_ERROR_CODE_ALREADY_EXISTS',
      category: 'ERROR_CATEGORY_ALREADY_EXISTS',
    };
  }
}

/** Thrown if the idempotency key was already used for a different request. */
export class IdempotencyConflict extends HttpError {
  constructor() {
    super(409, 'IDEMPOTENCY_CONFLICT', 'The key belongs to another request');
  }

  override body(traceId: string) {
    return { ...super.body(traceId), commonCode: 'COMMON_ERROR_CODE_IDEMPOTENCY_CONFLICT' };
  }
}

/** Thrown if the resource was deleted for good, so that clients don't retry. */
export class PermanentlyNotFound extends HttpError {
  constructor(code: string, message: string) {
    super(404, code, message);
  }

  override body(traceId: string) {
    return { ...super.body(traceId), retry: { retryable: false } };
  }
}

/** Thrown after too many attempts. The user may try again at the time `until`. */
export class TooManyTries extends HttpError {
  constructor(
    message: string,
    readonly until: number,
  ) {
    super(429, 'RATE_LIMITED', message);
  }

  override body(traceId: string) {
    const delay = { milliseconds: Math.max(0, this.until - Date.now()) };
    return { ...super.body(traceId), retry: { retryable: true, delay } };
  }
}

/** An error response of the object store. It contains only a code. */
export class ObjectStoreHttpError extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
  ) {
    super(code);
  }
}
