/*
 * Opens websockets to the service, with or without the token of a user. `openStream` first waits
 * for a usable token and then shares `connect` with `openPublicStream`, which returns its socket
 * at once. Both return a socket that may still be connecting.
 */
import { apiBaseUrl } from '#base/buildConfig.ts';
import { traceparentFor } from '#base/traceId.ts';
import { t } from '#i18n/texts.ts';
import { impersonationToken } from '#transport/session/impersonation.ts';
import { refreshAccessToken } from '#transport/session/refresh.ts';
import { accessTokenExpiresWithin, getAccessToken } from '#transport/session/tokens.ts';

export const streamSubprotocols = {
  realtimeTranscribe: 'vorlane.v1.realtime-transcribe',
  dictation: 'vorlane.v1.dictation',
  momentStream: 'vorlane.v1.moment-stream',
  suggestionEvents: 'vorlane.v1.suggestion-events',
  summaryRunEvents: 'vorlane.v1.summary-run-events',
  devices: 'vorlane.v1.devices',
  conferenceSessionEvents: 'vorlane.v1.conference-session-events',
  shareLiveEvents: 'vorlane.v1.share-live-events',
} as const;

export type StreamSubprotocol = (typeof streamSubprotocols)[keyof typeof streamSubprotocols];

export async function streamAccessToken(): Promise<string> {
  // Impersonation comes first, so the user's own token is neither read nor refreshed meanwhile.
  const token =
    impersonationToken() ??
    (accessTokenExpiresWithin() ? await refreshAccessToken() : getAccessToken());
  if (!token) throw new Error(t('errors.sessionExpired'));
  return token;
}

function connect(
  path: string,
  subprotocol: StreamSubprotocol,
  query: Record<string, string>,
): WebSocket {
  // The page's address is the base if `apiBaseUrl()` is only a path; an absolute one replaces it.
  const url = new URL(apiBaseUrl() + path, location.href);
  url.protocol = url.protocol === 'https:' ? 'wss:' : 'ws:';
  // The token travels in the query because the browser's websocket constructor takes no request
  // headers.
  for (const [name, value] of Object.entries(query)) url.searchParams.set(name, value);
  const socket = new WebSocket(url, subprotocol);
  // The default would be `Blob`, but `followConnection` ignores every message that isn't an
  // `ArrayBuffer`.
  socket.binaryType = 'arraybuffer';
  return socket;
}

/**
 * Opens a websocket for the signed-in user. The caller adds the listeners, sends the first frame and closes the socket.
 */
export async function openStream(
  path: string,
  subprotocol: StreamSubprotocol,
  traceId?: string,
): Promise<WebSocket> {
  const token = await streamAccessToken();
  return connect(path, subprotocol, {
    access_token: token,
    ...(traceId !== undefined && { traceparent: traceparentFor(traceId) }),
  });
}

/** Opens a websocket that needs no account. */
export const openPublicStream = (path: string, subprotocol: StreamSubprotocol): WebSocket =>
  connect(path, subprotocol, {});
