import { apiBaseUrl } from '#base/buildConfig.ts';
import { randomUuid } from '#base/random.ts';
import { currentLocale } from '#i18n/languages.ts';
import { path } from '#transport/calls/apiCall.ts';
import { refusedChat } from './chatError.ts';

/** The session of a conference whose assistant is asked. */
export interface ChatPlace {
  slug: string;
  sessionId: number;
}

/** Asks as the visitor whom the site's cookie knows, whether or not somebody has signed in. */
export async function requestChat(
  { slug, sessionId }: ChatPlace,
  address: string,
  { headers, ...request }: RequestInit & { headers: Record<string, string> },
): Promise<Response> {
  const base = apiBaseUrl() + path`/conferences/${slug}/sessions/${sessionId}`;
  const answer = await fetch(base + address, {
    ...request,
    credentials: 'same-origin',
    headers: { ...headers, 'Accept-Language': currentLocale(), 'X-Request-Id': randomUuid() },
  });
  if (!answer.ok) throw await refusedChat(answer);
  return answer;
}
