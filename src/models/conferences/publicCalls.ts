import { enumName } from '#schema/readers/enumWords.ts';
import { ListConferenceSessionBroadcastsResponseSchema } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  GetConferenceResponseSchema,
  ListConferencesResponseSchema,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  JoinConferenceSessionMediaRequestSchema,
  JoinConferenceSessionMediaResponseSchema,
  JoinConferenceVenueMediaRequestSchema,
  JoinConferenceVenueMediaResponseSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import { GetConferenceBroadcastReplayAccessResponseSchema } from '#schema/vorlane/conference/v1/replay_access_pb.ts';
import { GetConferenceSessionResponseSchema } from '#schema/vorlane/conference/v1/session_detail_pb.ts';
import { ListConferenceSessionsResponseSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { maxRequestLanguages } from '#transport/calls/requestValues.ts';
import { type ConferenceReplayKind, parseBroadcastList } from './broadcast.ts';
import { parseConferencePage, parseConferenceRecord } from './conference.ts';
import { optionalId } from './ids.ts';
import { parseMediaAccess } from './mediaAccess.ts';
import { type ConferencePageRequest, pageQuery } from './pageQuery.ts';
import { parseReplayAccess } from './replayAccess.ts';
import { parseSessionList } from './session.ts';
import { parseSessionDetail } from './sessionDetail.ts';

export const listConferences = (page?: ConferencePageRequest) =>
  apiCall('GET', '/conferences', {
    query: pageQuery(page),
    reply: ListConferencesResponseSchema,
    read: ({ conferences, pageInfo }) =>
      toCursorPage(conferences.map(parseConferenceRecord), pageInfo),
  });

export const getConference = (slug: string) =>
  apiCall('GET', path`/conferences/${slug}`, {
    reply: GetConferenceResponseSchema,
    read: parseConferencePage,
  });

export const listConferenceSessions = (slug: string, page?: ConferencePageRequest) =>
  apiCall('GET', path`/conferences/${slug}/sessions`, {
    query: pageQuery(page),
    reply: ListConferenceSessionsResponseSchema,
    read: parseSessionList,
  });

/**
 * Loads a session with its current broadcast, or with the broadcast `broadcastId`. The summary is returned in up to
 * five `languages`.
 */
export const getConferenceSession = (
  slug: string,
  sessionId: number,
  broadcastId?: number,
  languages: string[] = [],
) =>
  apiCall('GET', path`/conferences/${slug}/sessions/${sessionId}`, {
    query: [
      ...(broadcastId === undefined ? [] : [['broadcast_id', String(broadcastId)] as const]),
      ...languages.slice(0, maxRequestLanguages).map((code) => ['languages', code] as const),
    ],
    reply: GetConferenceSessionResponseSchema,
    read: parseSessionDetail,
  });

export const listConferenceSessionBroadcasts = (
  slug: string,
  sessionId: number,
  page?: ConferencePageRequest,
) =>
  apiCall('GET', path`/conferences/${slug}/sessions/${sessionId}/broadcasts`, {
    query: pageQuery(page),
    reply: ListConferenceSessionBroadcastsResponseSchema,
    read: parseBroadcastList,
  });

export const joinConferenceSessionMedia = (slug: string, sessionId: number, broadcastId?: number) =>
  apiCall('POST', path`/conferences/${slug}/sessions/${sessionId}:join-media`, {
    body: messageBody(JoinConferenceSessionMediaRequestSchema, {
      slug,
      sessionId: BigInt(sessionId),
      broadcastId: optionalId(broadcastId),
    }),
    reply: JoinConferenceSessionMediaResponseSchema,
    read: ({ access }, answer) => parseMediaAccess(access, 'audience', answer),
  });

export const joinConferenceVenueMedia = (slug: string, venueId: number, broadcastId?: number) =>
  apiCall('POST', path`/conferences/${slug}/venues/${venueId}:join-media`, {
    body: messageBody(JoinConferenceVenueMediaRequestSchema, {
      slug,
      venueId: BigInt(venueId),
      broadcastId: optionalId(broadcastId),
    }),
    reply: JoinConferenceVenueMediaResponseSchema,
    read: ({ access }, answer) => parseMediaAccess(access, 'audience', answer),
  });

export const getConferenceBroadcastReplayAccess = (
  slug: string,
  sessionId: number,
  broadcastId: number,
  kind: ConferenceReplayKind = 'audio',
) =>
  apiCall(
    'GET',
    path`/conferences/${slug}/sessions/${sessionId}/broadcasts/${broadcastId}/replay-access`,
    {
      query: { kind: enumName('CONFERENCE_REPLAY_MEDIA_KIND', kind) },
      reply: GetConferenceBroadcastReplayAccessResponseSchema,
      read: ({ access }, answer) => parseReplayAccess(access, answer),
    },
  );
