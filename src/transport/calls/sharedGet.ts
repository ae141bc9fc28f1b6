/*
 * Builds the key by which `sessionFlight` recognizes equal GET requests, and passes the requests
 * on to `apiClient`.
 */
import { type Query, toSearchParams } from '#base/query.ts';
import { currentLocale } from '#i18n/languages.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';
import { impersonationToken } from '#transport/session/impersonation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import { getAccessToken } from '#transport/session/tokens.ts';
import { apiClient } from './clients.ts';

function keyOf(path: string, query: Query = {}): string {
  const params = toSearchParams(query);
  // The order of the parameters must not matter: `{ b: 1, a: 2 }` gives the same key as `{ a: 2,
  // b: 1 }`.
  params.sort();
  // Callers with different tokens must not share a response.
  const token = impersonationToken() ?? getAccessToken() ?? null;
  return JSON.stringify([token, currentLocale(), path, `${params}`]);
}

/** Sends a GET request. Equal simultaneous calls share the request, but the response isn't cached. */
export const sharedGet = sessionFlight(
  (path: string, query?: Query): Promise<HttpResponse> => apiClient.get(path, { query }),
  keyOf,
);
