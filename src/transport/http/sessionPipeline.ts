import axios, {
  type AxiosError,
  type AxiosInstance,
  type AxiosResponse,
  CanceledError,
  type InternalAxiosRequestConfig,
} from 'axios';
import { errorCode, errorMessage, errorTraceId } from './errors.ts';
import {
  currentSessionGeneration,
  isCurrentSessionGeneration,
  resetSession,
  type SessionGeneration,
} from './generation.ts';
import { hooks } from './hooks.ts';
import { clearImpersonation, impersonationToken, isImpersonating } from './impersonation.ts';
import { randomUuid } from './random.ts';
import { refreshAccessToken } from './refresh.ts';
import { getAccessToken } from './tokens.ts';
import { recordTrace } from './traceRing.ts';

type SessionRequest = InternalAxiosRequestConfig & {
  /** The session that the request was made for. */
  generation?: SessionGeneration;
  /** Set once the request was sent again with a new token. */
  repeated?: boolean;
};

/** Calls that work without a session: a 401 there is an answer about a password or a code, not about a token. */
const neverRefreshed = new Set([
  '/auth/config',
  '/auth/register',
  '/auth/email/register',
  '/auth/phone/register',
  '/auth/login',
  '/auth/sms-code',
  '/auth/email/send-code',
  '/auth/email/code-login',
  '/auth/phone/code-login',
  '/auth/sms-login',
  '/auth/oauth/login',
  '/auth/oauth/complete',
  '/auth/password/reset',
  '/auth/password/reset-phone',
  '/auth/wechat/bind-phone',
  '/auth/logout',
]);

export function isNeverRefreshedPath(path: string): boolean {
  const bare = path.replace(/[?#].*$/s, '');
  const start = bare.indexOf('/auth/');
  return start !== -1 && neverRefreshed.has(bare.slice(start));
}

const sessionChanged = (): CanceledError<unknown> => new CanceledError('Session changed');

const isStale = ({ generation }: SessionRequest): boolean =>
  generation !== undefined && !isCurrentSessionGeneration(generation);

function prepare(request: SessionRequest): SessionRequest {
  request.generation ??= currentSessionGeneration();
  if (isStale(request)) throw sessionChanged();
  const token = impersonationToken() ?? getAccessToken();
  if (token) request.headers.set('Authorization', `Bearer ${token}`);
  request.headers.set('Accept-Language', hooks.locale());
  request.headers.set('X-Request-Id', randomUuid());
  return request;
}

function record(failure: AxiosError): void {
  const path = failure.config?.url ?? '';
  if (failure.response?.status === 403 && !path.includes('/admin/access/me'))
    window.dispatchEvent(new Event('vorlane:permissions-stale'));
  recordTrace({
    trace_id: errorTraceId(failure),
    status: failure.response?.status,
    code: errorCode(failure),
    message: errorMessage(failure),
  });
}

/** Makes every request of the client one of the signed-in session, and renews the session's token where it has run out. */
export function carrySession(client: AxiosInstance): AxiosInstance {
  async function recover(failure: AxiosError): Promise<AxiosResponse> {
    const request = failure.config as SessionRequest | undefined;
    if (request && isStale(request)) throw sessionChanged();
    record(failure);
    if (
      !request ||
      failure.response?.status !== 401 ||
      request.repeated ||
      isNeverRefreshedPath(request.url ?? '')
    )
      throw failure;
    if (isImpersonating()) {
      clearImpersonation();
      resetSession();
      hooks.reloadPage();
      throw failure;
    }
    request.repeated = true;
    // A late answer about a token that has been renewed meanwhile needs no further refresh.
    const newest = getAccessToken();
    if (!newest || request.headers.get('Authorization') === `Bearer ${newest}`)
      await refreshAccessToken();
    return client.request(request);
  }

  // Synchronous, so that a request made just before a session reset still belongs to the old session.
  client.interceptors.request.use(prepare, undefined, { synchronous: true });
  client.interceptors.response.use(undefined, (failure: unknown) => {
    if (axios.isAxiosError(failure)) return recover(failure);
    throw failure;
  });
  return client;
}
