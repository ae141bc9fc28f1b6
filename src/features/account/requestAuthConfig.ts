import { apiClient } from '#transport/calls/clients.ts';
import { readAnswer } from '#transport/calls/replyChecks.ts';
import { type AuthConfig, readAuthConfig } from './session/authConfig.ts';
import { wechatClientOptions } from './oauth.ts';

/** Asks the service which ways in it offers. */
export async function requestAuthConfig(): Promise<AuthConfig> {
  return readAnswer(await apiClient.get('/auth/config', wechatClientOptions()), readAuthConfig);
}

let expected: Promise<AuthConfig> | undefined;

/** Asks ahead of the sign-in page, while that still loads. */
export function prefetchAuthConfig(): void {
  expected ??= requestAuthConfig();
  // The page tells about a failure.
  expected.catch(() => {});
}

/** The answer that is expected; who comes back to the page later gets a new one. */
export function takeAuthConfig(): Promise<AuthConfig> {
  const answer = expected ?? requestAuthConfig();
  expected = undefined;
  return answer;
}
