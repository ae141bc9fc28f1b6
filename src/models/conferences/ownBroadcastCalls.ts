import {
  JoinOrganizerConferenceSessionMediaRequestSchema,
  JoinOrganizerConferenceSessionMediaResponseSchema,
  JoinOrganizerConferenceVenueMediaRequestSchema,
  JoinOrganizerConferenceVenueMediaResponseSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import {
  CompleteConferenceBroadcastRequestSchema,
  CompleteConferenceBroadcastResponseSchema,
  ListOrganizerConferenceSessionBroadcastsResponseSchema,
  PrepareConferenceBroadcastRequestSchema,
  PrepareConferenceBroadcastResponseSchema,
} from '#schema/vorlane/conference/v1/organizer_broadcast_pb.ts';
import {
  AttachSessionMomentRequestSchema,
  DetachSessionMomentRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_session_pb.ts';
import { ConferenceSessionSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';
import { parseBroadcastList, replayNumber } from './broadcast.ts';
import { optionalId } from './ids.ts';
import { parseMediaAccess } from './mediaAccess.ts';
import { type ConferencePageRequest, pageQuery } from './pageQuery.ts';
import { parseConferenceSession } from './session.ts';

const sessionPath = (conferenceId: number, sessionId: number) =>
  path`/organizer/conferences/${conferenceId}/sessions/${sessionId}`;

/** Attaches a moment to a session, as the recording of one of its broadcasts. */
export const attachSessionMoment = (
  conferenceId: number,
  sessionId: number,
  momentId: number,
  broadcastId?: number,
) =>
  apiCall('POST', `${sessionPath(conferenceId, sessionId)}:attach-moment`, {
    body: messageBody(AttachSessionMomentRequestSchema, {
      conferenceId: BigInt(conferenceId),
      sessionId: BigInt(sessionId),
      momentId: BigInt(momentId),
      broadcastId: optionalId(broadcastId),
    }),
    reply: ConferenceSessionSchema,
    read: parseConferenceSession,
  });

/** Detaches the moment from the session. Its owner keeps the moment. */
export const detachSessionMoment = (
  conferenceId: number,
  sessionId: number,
  broadcastId?: number,
) =>
  apiCall('POST', `${sessionPath(conferenceId, sessionId)}:detach-moment`, {
    body: messageBody(DetachSessionMomentRequestSchema, {
      conferenceId: BigInt(conferenceId),
      sessionId: BigInt(sessionId),
      broadcastId: optionalId(broadcastId),
    }),
    reply: ConferenceSessionSchema,
    read: parseConferenceSession,
  });

export interface PreparedConferenceBroadcast {
  broadcast_id: number;
  /** The number of the broadcast within its session, starting at 1. */
  sequence: number;
  /** Whether an earlier broadcast is resumed. Otherwise, the broadcast is new. */
  resumed: boolean;
}

/**
 * Creates a broadcast of the session, or resumes an earlier one. Each retry must send the same key, so that only one
 * broadcast is created.
 */
export const prepareConferenceBroadcast = (
  conferenceId: number,
  sessionId: number,
  key: string,
  resumeBroadcastId?: number,
) =>
  apiCall('POST', `${sessionPath(conferenceId, sessionId)}/broadcasts:prepare`, {
    body: messageBody(PrepareConferenceBroadcastRequestSchema, {
      conferenceId: BigInt(conferenceId),
      sessionId: BigInt(sessionId),
      idempotency: { key },
      resumeBroadcastId: optionalId(resumeBroadcastId),
    }),
    reply: PrepareConferenceBroadcastResponseSchema,
    read({ broadcastId, sequence, resumed }): PreparedConferenceBroadcast {
      const broadcast_id = replayNumber(broadcastId, 'broadcast_id');
      if (broadcast_id <= 0 || sequence <= 0)
        throw invalidReply('prepared conference broadcast is incomplete');
      return { broadcast_id, sequence, resumed };
    },
  });

export const completeConferenceBroadcast = (
  conferenceId: number,
  sessionId: number,
  broadcastId: number,
  signal?: AbortSignal,
) =>
  apiCall(
    'POST',
    path`/organizer/conferences/${conferenceId}/sessions/${sessionId}/broadcasts/${broadcastId}:complete`,
    {
      body: messageBody(CompleteConferenceBroadcastRequestSchema, {
        conferenceId: BigInt(conferenceId),
        sessionId: BigInt(sessionId),
        broadcastId: BigInt(broadcastId),
      }),
      signal,
      reply: CompleteConferenceBroadcastResponseSchema,
      read(completed) {
        if (replayNumber(completed.broadcastId, 'broadcast_id') !== broadcastId)
          throw invalidReply('completed conference broadcast does not match request');
      },
    },
  );

export const listOrganizerConferenceSessionBroadcasts = (
  conferenceId: number,
  sessionId: number,
  page?: ConferencePageRequest,
) =>
  apiCall('GET', `${sessionPath(conferenceId, sessionId)}/broadcasts`, {
    query: pageQuery(page),
    reply: ListOrganizerConferenceSessionBroadcastsResponseSchema,
    read: parseBroadcastList,
  });

/** Returns the addresses to which an organizer sends the picture and sound of a session. */
export const joinOrganizerConferenceSessionMedia = (
  conferenceId: number,
  sessionId: number,
  broadcastId?: number,
) =>
  apiCall('POST', `${sessionPath(conferenceId, sessionId)}:join-media`, {
    body: messageBody(JoinOrganizerConferenceSessionMediaRequestSchema, {
      conferenceId: BigInt(conferenceId),
      sessionId: BigInt(sessionId),
      broadcastId: optionalId(broadcastId),
    }),
    reply: JoinOrganizerConferenceSessionMediaResponseSchema,
    read: ({ access }, answer) => parseMediaAccess(access, 'publisher', answer),
  });

/** Returns the addresses to which an organizer sends picture and sound for everybody who watches the venue. */
export const joinOrganizerConferenceVenueMedia = (
  conferenceId: number,
  venueId: number,
  sessionId: number,
  broadcastId?: number,
) =>
  apiCall('POST', path`/organizer/conferences/${conferenceId}/venues/${venueId}:join-media`, {
    body: messageBody(JoinOrganizerConferenceVenueMediaRequestSchema, {
      conferenceId: BigInt(conferenceId),
      venueId: BigInt(venueId),
      sessionId: BigInt(sessionId),
      broadcastId: optionalId(broadcastId),
    }),
    reply: JoinOrganizerConferenceVenueMediaResponseSchema,
    read: ({ access }, answer) => parseMediaAccess(access, 'publisher', answer),
  });
