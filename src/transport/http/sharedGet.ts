import { apiClient } from './clients.ts';
import { hooks } from './hooks.ts';
import type { HttpAnswer } from './httpRequest.ts';
import { impersonationToken } from './impersonation.ts';
import { type Query, toSearchParams } from './query.ts';
import { sessionFlight } from './sessionFlight.ts';
import { getAccessToken } from './tokens.ts';

function keyOf(path: string, query: Query = {}): string {
  const params = toSearchParams(query);
  params.sort();
  const token = impersonationToken() ?? getAccessToken() ?? null;
  return JSON.stringify([token, hooks.locale(), path, `${params}`]);
}

/** A GET that equal callers share while it is under way. Nothing is kept once the answer is there. */
export const sharedGet = sessionFlight(
  (path: string, query?: Query): Promise<HttpAnswer> => apiClient.get(path, { query }),
  keyOf,
);
