/**
 * Sorts failures into kinds, which choose the text that the user sees. A kind can be derived from
 * a name that the service sends, from the HTTP status or from the wording of a message. Each
 * lookup returns undefined if it recognizes nothing, so that the caller can try the next source;
 * `toErrorInfo` tries the common code, the category, the message and then the status.
 */
export type ApiErrorKind =
  | 'invalid'
  | 'unauthenticated'
  | 'forbidden'
  | 'notFound'
  | 'alreadyExists'
  | 'precondition'
  | 'conflict'
  | 'rateLimited'
  | 'quota'
  | 'timeout'
  | 'cancelled'
  | 'unavailable'
  | 'upstream'
  | 'internal'
  | 'unimplemented'
  | 'gateway'
  | 'missingModule'
  | 'network';

/** Kinds by the names of the service's common codes and categories, without their prefixes. */
const namedKinds: Record<string, ApiErrorKind> = {
  INVALID_ARGUMENT: 'invalid',
  VALIDATION_FAILED: 'invalid',
  OUT_OF_RANGE: 'invalid',
  UNAUTHENTICATED: 'unauthenticated',
  TOKEN_INVALID: 'unauthenticated',
  TOKEN_EXPIRED: 'unauthenticated',
  PERMISSION_DENIED: 'forbidden',
  NOT_FOUND: 'notFound',
  ALREADY_EXISTS: 'alreadyExists',
  PRECONDITION_FAILED: 'precondition',
  FAILED_PRECONDITION: 'precondition',
  CONFLICT: 'conflict',
  IDEMPOTENCY_CONFLICT: 'conflict',
  RATE_LIMITED: 'rateLimited',
  QUOTA_EXCEEDED: 'quota',
  TIMEOUT: 'timeout',
  CANCELLED: 'cancelled',
  UNAVAILABLE: 'unavailable',
  UPSTREAM: 'upstream',
  UPSTREAM_UNAVAILABLE: 'upstream',
  UPSTREAM_INVALID_RESPONSE: 'upstream',
  INTERNAL: 'internal',
  INTERNAL_ERROR: 'internal',
  DATA_LOSS: 'internal',
  UNIMPLEMENTED: 'unimplemented',
};

/**
 * Other statuses from 500 up become "internal" in `errorKindFromStatus`. Status 412 counts as a
 * conflict here, while the name PRECONDITION_FAILED has a kind of its own.
 */
const statusKinds: Record<number, ApiErrorKind> = {
  400: 'invalid',
  401: 'unauthenticated',
  403: 'forbidden',
  404: 'notFound',
  408: 'timeout',
  409: 'conflict',
  412: 'conflict',
  422: 'invalid',
  429: 'rateLimited',
  501: 'unimplemented',
  502: 'gateway',
  503: 'unavailable',
  504: 'timeout',
};

/** Patterns of error messages, in the order in which they are tried. */
const wordings: readonly [ApiErrorKind, RegExp][] = [
  [
    'network',
    /network error|failed to fetch|network request failed|err_network|econnreset|enotfound|^load failed$/i,
  ],
  ['timeout', /deadline exceeded|timed?\s?out|etimedout/i],
  ['rateLimited', /rate.?limit|too many requests/i],
  ['quota', /quota/i],
  ['unavailable', /service unavailable|connection refused|econnrefused|upstream|bad gateway/i],
  ['forbidden', /permission denied|forbidden|unauthori[sz]ed/i],
  ['notFound', /not found/i],
  ['cancelled', /\b(?:canceled|cancelled|aborted)\b/i],
];

/** For these kinds, our own text says more than a text of the service. */
export const kindsWithStandardText: ReadonlySet<ApiErrorKind | undefined> = new Set([
  'network',
  'timeout',
  'unavailable',
  'gateway',
  'upstream',
  'rateLimited',
  'quota',
  'unauthenticated',
]);

/** Returns the kind of a common code or a category, such as "COMMON_ERROR_CODE_NOT_FOUND" or "ERROR_CATEGORY_NOT_FOUND". */
export function errorKindFromName(name: string): ApiErrorKind | undefined {
  // A name without one of these prefixes stays as it is, so a bare "CONFLICT" is found, too.
  const bareName = name.replace(/^(COMMON_ERROR_CODE|ERROR_CATEGORY)_/, '');
  // The name comes from a response. Without the check for own properties, a name such as
  // "constructor" would return an inherited member of the object instead of a kind.
  return Object.hasOwn(namedKinds, bareName) ? namedKinds[bareName] : undefined;
}

/**
 * For example, 503 gives "unavailable", 500 gives "internal", and 302 gives undefined.
 */
export const errorKindFromStatus = (status?: number): ApiErrorKind | undefined =>
  status === undefined
    ? undefined
    : (statusKinds[status] ?? (status >= 500 ? 'internal' : undefined));

/**
 * The first matching pattern wins: "upstream request timeout" gives "timeout", although "upstream"
 * alone would give "unavailable".
 */
export const errorKindFromMessage = (message: string): ApiErrorKind | undefined =>
  wordings.find(([, wording]) => wording.test(message))?.[0];
