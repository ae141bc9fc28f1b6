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

const commonCodeKinds: Record<string, ApiErrorKind> = {
  INVALID_ARGUMENT: 'invalid',
  VALIDATION_FAILED: 'invalid',
  UNAUTHENTICATED: 'unauthenticated',
  TOKEN_INVALID: 'unauthenticated',
  TOKEN_EXPIRED: 'unauthenticated',
  PERMISSION_DENIED: 'forbidden',
  NOT_FOUND: 'notFound',
  ALREADY_EXISTS: 'alreadyExists',
  PRECONDITION_FAILED: 'precondition',
  CONFLICT: 'conflict',
  IDEMPOTENCY_CONFLICT: 'conflict',
  RATE_LIMITED: 'rateLimited',
  QUOTA_EXCEEDED: 'quota',
  TIMEOUT: 'timeout',
  CANCELLED: 'cancelled',
  UNAVAILABLE: 'unavailable',
  UPSTREAM_UNAVAILABLE: 'upstream',
  INTERNAL_ERROR: 'internal',
  UPSTREAM_INVALID_RESPONSE: 'upstream',
  UNIMPLEMENTED: 'unimplemented',
  OUT_OF_RANGE: 'invalid',
  DATA_LOSS: 'internal',
};

const categoryKinds: Record<string, ApiErrorKind> = {
  INVALID_ARGUMENT: 'invalid',
  UNAUTHENTICATED: 'unauthenticated',
  PERMISSION_DENIED: 'forbidden',
  NOT_FOUND: 'notFound',
  CONFLICT: 'conflict',
  RATE_LIMITED: 'rateLimited',
  TIMEOUT: 'timeout',
  UNAVAILABLE: 'unavailable',
  UPSTREAM: 'upstream',
  INTERNAL: 'internal',
  CANCELLED: 'cancelled',
  FAILED_PRECONDITION: 'precondition',
  ALREADY_EXISTS: 'alreadyExists',
  UNIMPLEMENTED: 'unimplemented',
  OUT_OF_RANGE: 'invalid',
  DATA_LOSS: 'internal',
};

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

/** In the order in which they are tried. */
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

/** Whatever the service writes about these says less than our own text. */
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

const lookUp = (
  kinds: Record<string, ApiErrorKind>,
  prefix: string,
  name: string,
): ApiErrorKind | undefined =>
  name.startsWith(prefix) && Object.hasOwn(kinds, name.slice(prefix.length))
    ? kinds[name.slice(prefix.length)]
    : undefined;

export const errorKindFromCommonCode = (name: string): ApiErrorKind | undefined =>
  lookUp(commonCodeKinds, 'COMMON_ERROR_CODE_', name);

export const errorKindFromCategory = (name: string): ApiErrorKind | undefined =>
  lookUp(categoryKinds, 'ERROR_CATEGORY_', name);

export const errorKindFromStatus = (status?: number): ApiErrorKind | undefined =>
  status === undefined
    ? undefined
    : (statusKinds[status] ?? (status >= 500 ? 'internal' : undefined));

export const errorKindFromMessage = (message: string): ApiErrorKind | undefined =>
  wordings.find(([, wording]) => wording.test(message))?.[0];
