import { apiClient } from './clients.ts';
import { currentSessionGeneration } from './generation.ts';
import { hooks } from './hooks.ts';
import type { HttpAnswer } from './httpRequest.ts';
import { impersonationToken } from './impersonation.ts';
import { type Query, toSearchParams } from './query.ts';
import { singleFlight } from './singleFlight.ts';
import { getAccessToken } from './tokens.ts';

function keyOf(path: string, query: Query = {}): string {
  const params = toSearchParams(query);
  params.sort();
  const token = impersonationToken() ?? getAccessToken() ?? null;
  return JSON.stringify([currentSessionGeneration(), token, hooks.locale(), path, `${params}`]);
}

/** A GET that equal callers share while it is under way. Nothing is kept once the answer is there. */
export const sharedGet = singleFlight(
  (path: string, query?: Query): Promise<HttpAnswer> => apiClient.get(path, { query }),
  keyOf,
);
