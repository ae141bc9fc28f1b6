/*
 * Checks the service's answer about access to live media and turns it into a record, or throws if
 * the answer doesn't fit the role of the client. `parseMediaAccess` compares the permission with
 * the role, then reads the LiveKit room and the CDN endpoints, and requires at least one of them.
 * The response is handed down because `timeOnDevice` needs its headers for the expiry times. One
 * malformed transport rejects the whole answer, even if the other one is complete.
 */
import { isId } from '#base/isId.ts';
import { parseUrl } from '#base/parseUrl.ts';
import {
  type ConferenceCdnLive,
  type ConferenceCdnLiveEndpoint,
  ConferenceCdnProvider,
  type ConferenceMediaAccess,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import { invalidReply, requirePart, timeOnDevice } from '#transport/calls/replyChecks.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';

/** The role of a client in a broadcast: watching or sending. */
export type ConferenceMediaRole = 'audience' | 'publisher';

export interface ConferenceCdnEndpoint {
  /** In lower case, such as "flv", "hls", "webtransport" or "rtm". */
  protocol: string;
  url: string;
}

export interface ConferenceCdnLiveRecord {
  provider: 'volcengine';
  stream_name: string;
  /** Empty for the audience. */
  push_endpoints: ConferenceCdnEndpoint[];
  /**
   * Has at least one entry for both roles.
   */
  play_endpoints: ConferenceCdnEndpoint[];
  expires_at: string;
}

/** The connections to the live media of a session or venue. At least one of `livekit` and `cdn_live` is set. */
export interface ConferenceMediaAccessRecord {
  livekit: { server_url: string; room_name: string; access_token: string } | null;
  cdn_live: ConferenceCdnLiveRecord | null;
  /**
   * True exactly if the role is "publisher", because a mismatch is refused.
   */
  can_publish: boolean;
  /**
   * Read separately from the expiry of `cdn_live`, so the two can differ.
   */
  expires_at: string;
  broadcast_id?: number;
}

type ResponseHeaders = Pick<HttpResponse, 'headers'>;

/**
 * Written with the colon, because `URL.protocol` includes it.
 */
const unsafeSchemes = ['javascript:', 'data:', 'file:', 'blob:'];

function absoluteUrl(text: string, label: string): URL {
  const url = parseUrl(text);
  if (!url) throw invalidReply(`${label} is invalid`);
  return url;
}

/**
 * Either all three texts are given or none. Three blank texts mean that there is no room, and the
 * result is null. A server URL and a room name without a token count as 2 and are refused, as
 * nobody could join with them.
 */
function parseRoom(access: ConferenceMediaAccess): ConferenceMediaAccessRecord['livekit'] {
  const { serverUrl, roomName, accessToken } = access;
  const givenTexts = [serverUrl, roomName, accessToken].filter((text) => text.trim() !== '');
  if (givenTexts.length === 0) return null;
  if (givenTexts.length < 3)
    throw invalidReply('conference media LiveKit capability is incomplete');
  // Only the URL is trimmed. The room name and the token are returned exactly as received.
  const url = absoluteUrl(serverUrl.trim(), 'conference media server_url');
  if (url.protocol !== 'wss:' && url.protocol !== 'ws:')
    throw invalidReply('conference media server_url must use ws or wss');
  return { server_url: url.href, room_name: roomName, access_token: accessToken };
}

/**
 * Takes `kind` first, so that the result can be passed to `map`. The kind only affects the texts
 * of the errors.
 */
const parseEndpoint =
  (kind: 'push' | 'play') =>
  (endpoint: ConferenceCdnLiveEndpoint): ConferenceCdnEndpoint => {
    const label = `conference CDN live ${kind}`;
    // The protocol is normalized for comparisons: " HLS " becomes "hls".
    const protocol = requirePart(endpoint.protocol.trim().toLowerCase(), `${label} protocol`);
    const url = absoluteUrl(endpoint.url, `${label} URL`);
    if (unsafeSchemes.includes(url.protocol)) throw invalidReply(`${label} URL protocol is unsafe`);
    return { protocol, url: url.href };
  };

function parseCdnLive(
  live: ConferenceCdnLive,
  role: ConferenceMediaRole,
  response: ResponseHeaders,
): ConferenceCdnLiveRecord {
  if (live.provider !== ConferenceCdnProvider.VOLCENGINE)
    throw invalidReply('conference CDN live provider is unsupported');
  // The trimmed name serves only for this check. The record keeps the name as it was sent.
  requirePart(live.streamName.trim(), 'conference CDN live stream_name');
  // A push endpoint is meant for sending media, so an audience answer that contains one is refused
  // as a whole, not stripped of it.
  if (role === 'audience' && live.pushEndpoints.length > 0)
    throw invalidReply('public conference media must not include push endpoints');
  const expires_at = requirePart(
    timeOnDevice(live.expiresAt, response),
    'conference CDN live expires_at',
  );
  const push_endpoints = live.pushEndpoints.map(parseEndpoint('push'));
  const play_endpoints = live.playEndpoints.map(parseEndpoint('play'));
  // For an empty list, the first element is undefined and the check fails. A publisher therefore
  // needs a push endpoint and a play endpoint, the audience only the latter.
  if (role === 'publisher') requirePart(push_endpoints[0], 'conference CDN live push endpoint');
  requirePart(play_endpoints[0], 'conference CDN live play endpoint');
  return {
    provider: 'volcengine',
    stream_name: live.streamName,
    push_endpoints,
    play_endpoints,
    expires_at,
  };
}

export function parseMediaAccess(
  answered: ConferenceMediaAccess | undefined,
  role: ConferenceMediaRole,
  response: ResponseHeaders,
): ConferenceMediaAccessRecord {
  const access = requirePart(answered, 'conference media access');
  // Works in both directions: a publisher without the permission is refused, and so is an audience
  // member who has it.
  if (access.canPublish !== (role === 'publisher'))
    throw invalidReply('conference media publish permission is invalid');
  const expires_at = requirePart(
    timeOnDevice(access.expiresAt, response),
    'conference media expires_at',
  );
  const livekit = parseRoom(access);
  const cdn_live = access.cdnLive ? parseCdnLive(access.cdnLive, role, response) : null;
  // Both can be present. This fails only if the room texts are all blank and the answer has no CDN
  // part.
  requirePart(livekit ?? cdn_live, 'conference media transport');
  // An absent id is allowed and stays undefined, but an id that is present must pass `isId` after
  // its conversion to a number.
  const broadcast_id = access.broadcastId === undefined ? undefined : Number(access.broadcastId);
  if (broadcast_id !== undefined && !isId(broadcast_id))
    throw invalidReply('conference media broadcast_id is invalid');
  return { livekit, cdn_live, can_publish: access.canPublish, expires_at, broadcast_id };
}
