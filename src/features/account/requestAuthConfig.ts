import { apiClient } from '#transport/calls/clients.ts';
import { readResponse } from '#transport/calls/replyChecks.ts';
import { wechatClientOptions } from './oauth.ts';
import { type AuthConfig, readAuthConfig } from './session/authConfig.ts';

/** Requests the sign-in methods that the service offers. */
export async function requestAuthConfig(): Promise<AuthConfig> {
  return readResponse(await apiClient.get('/auth/config', wechatClientOptions()), readAuthConfig);
}

let expected: Promise<AuthConfig> | undefined;

/** Sends the request while the sign-in page is still loading. */
export function prefetchAuthConfig(): void {
  expected ??= requestAuthConfig();
  // The sign-in page handles the failure. Without this handler, the browser would report an unhandled rejection.
  expected.catch(() => {});
}

/** Returns the prefetched response at the first call, and sends a new request at every later call. */
export function takeAuthConfig(): Promise<AuthConfig> {
  const answer = expected ?? requestAuthConfig();
  expected = undefined;
  return answer;
}
