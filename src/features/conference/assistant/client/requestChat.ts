import { apiBaseUrl } from '#base/buildConfig.ts';
import { randomUuid } from '#base/random.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { currentLocale } from '#i18n/languages.ts';
import { path } from '#transport/calls/apiCall.ts';
import { streamAccessToken } from '#transport/streams/streams.ts';
import { refusedChat } from './chatError.ts';

/** The session whose assistant receives the request. */
export interface ChatPlace {
  slug: string;
  sessionId: number;
}

/**
 * Sends a request to the assistant of a session. The service recognises signed-in users by a token, and guests by a
 * cookie.
 */
export async function requestChat(
  { slug, sessionId }: ChatPlace,
  address: string,
  { headers, ...request }: RequestInit & { headers: Record<string, string> },
): Promise<Response> {
  const base = apiBaseUrl() + path`/conferences/${slug}/sessions/${sessionId}`;
  const { authed, bootstrapping } = useAuthStore.getState();
  const token = (authed || bootstrapping) && (await streamAccessToken());
  const answer = await fetch(base + address, {
    ...request,
    credentials: 'same-origin',
    headers: {
      ...headers,
      'Accept-Language': currentLocale(),
      'X-Request-Id': randomUuid(),
      ...(token && { Authorization: `Bearer ${token}` }),
    },
  });
  if (!answer.ok) throw await refusedChat(answer);
  return answer;
}
