/*
 * Wraps an HTTP client so that each request carries the current token, and handles the failures
 * that concern the session. A 401 leads to one refresh and one repetition, unless the path needs
 * no session or the token was borrowed for an impersonation. After each wait the session is
 * compared with the one in which the request began, so that no answer or retry crosses a sign-out.
 */
import { randomUuid } from '#base/random.ts';
import { currentLocale } from '#i18n/languages.ts';
import { recordFailure } from '#transport/failures/errorInfo.ts';
import { isHttpError } from '#transport/failures/errors.ts';
import { clientOf, type HttpClient } from '#transport/http/httpClient.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import type { HttpRequest, HttpResponse } from '#transport/http/httpRequest.ts';
import { sessionGuard } from './generation.ts';
import { clearImpersonation, impersonationToken } from './impersonation.ts';
import { leaveSession } from './leaveSession.ts';
import { refreshAccessToken } from './refresh.ts';
import { getAccessToken } from './tokens.ts';

/** Requests that need no session. For these, a 401 means a wrong password or code, not an expired token. */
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
  // For example, `/api/auth/login?next=1` becomes `/api/auth/login`, and the part from `/auth/` on
  // is in the set. A prefix before `/auth/` therefore doesn't matter.
  const bare = path.replace(/[?#].*$/s, '');
  const start = bare.indexOf('/auth/');
  return start !== -1 && neverRefreshed.has(bare.slice(start));
}

function withSession(request: HttpRequest, token: string | undefined): HttpRequest {
  const headers: Record<string, string> = {
    ...request.headers,
    'Accept-Language': currentLocale(),
    'X-Request-Id': randomUuid(),
  };
  if (token) headers.Authorization = `Bearer ${token}`;
  return { ...request, headers };
}

/**
 * Adds the session's token to all requests of a client. If the token has expired, it is refreshed and the request
 * repeated.
 */
export function withSessionHandling(client: HttpClient): HttpClient {
  async function send(
    request: HttpRequest,
    isSameSession: () => boolean,
    repeated = false,
  ): Promise<HttpResponse> {
    const borrowedToken = impersonationToken();
    const token = borrowedToken ?? getAccessToken();
    try {
      return await client.request(withSession(request, token));
    } catch (failure) {
      // Must come first: a failure of a former session is neither recorded nor allowed to cause an
      // event or a refresh.
      if (!isSameSession()) throw sessionChanged();
      if (!isHttpError(failure)) throw failure;
      recordFailure(failure);
      const status = failure.response?.status;
      if (status === 403 && !request.url.includes('/admin/access/me'))
        window.dispatchEvent(new Event('vorlane:permissions-stale'));
      const isSpent = status === 401 && !isNeverRefreshedPath(request.url);
      // A second 401 goes to the caller, so a request is sent twice at most.
      if (!isSpent || repeated) throw failure;
      if (borrowedToken) {
        clearImpersonation();
        leaveSession({});
        throw failure;
      }
    }
    // Another request may already have refreshed the token, so compare it first.
    const newest = getAccessToken();
    if (!newest || newest === token) await refreshAccessToken();
    if (!isSameSession()) throw sessionChanged();
    return send(request, isSameSession, true);
  }
  // The guard is created once per request and also covers the repetition.
  return clientOf((request) => send(request, sessionGuard()));
}
