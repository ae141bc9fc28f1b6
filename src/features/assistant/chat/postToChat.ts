/*
 * Posts JSON with the access token and, after a 401, refreshes the token and tries once more; a
 * second 401 is returned like any other reply.
 */
import { apiBaseUrl } from '#base/buildConfig.ts';
import { refreshAccessToken } from '#transport/session/refresh.ts';
import { getAccessToken } from '#transport/session/tokens.ts';

/** Sends a request whose answer can be read while it arrives, which the HTTP clients cannot. */
export async function postToChat(
  path: string,
  body: object,
  { headers, ...settings }: RequestInit & { headers?: Record<string, string> },
): Promise<Response> {
  const send = () => {
    // Read on each send, so that the second attempt carries the refreshed token.
    const token = getAccessToken();
    return fetch(apiBaseUrl() + path, {
      ...settings,
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        ...(token && { Authorization: `Bearer ${token}` }),
        ...headers,
      },
      body: JSON.stringify(body),
    });
  };
  let reply = await send();
  if (reply.status === 401) {
    await refreshAccessToken();
    reply = await send();
  }
  return reply;
}
