/*
 * Describes an organizer's calls on the broadcasts of a session and hands them to apiCall. Ids are
 * numbers for the callers but bigints in the messages, so each body converts them; BigInt throws
 * on a number that is not whole.
 */
import {
  CompleteConferenceBroadcastRequestSchema,
  CompleteConferenceBroadcastResponseSchema,
  ListOrganizerConferenceSessionBroadcastsResponseSchema,
} from '#schema/vorlane/conference/v1/organizer_broadcast_pb.ts';
import { AttachSessionMomentRequestSchema } from '#schema/vorlane/conference/v1/organizer_session_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';
import { parseBroadcastList } from './broadcast.ts';
import { type ConferencePageRequest, pageQuery } from './pageQuery.ts';

/** Makes the recording of a session, the moment, one of its broadcasts. */
export const attachSessionMoment = (
  conferenceId: number,
  sessionId: number,
  momentId: number,
  broadcastId?: number,
) =>
  apiCall(
    'POST',
    path`/organizer/conferences/${conferenceId}/sessions/${sessionId}:attach-moment`,
    {
      body: messageBody(AttachSessionMomentRequestSchema, {
        conferenceId: BigInt(conferenceId),
        sessionId: BigInt(sessionId),
        momentId: BigInt(momentId),
        broadcastId: broadcastId === undefined ? undefined : BigInt(broadcastId),
      }),
    },
  );

/**
 * The ids stand both in the path and in the body, so a change to one must be made to the other.
 * The signal lets the caller abort the call.
 */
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
      // Makes sure that the answer is about the broadcast that was asked for: completing 7 and
      // hearing of 8 throws. The id is converted first because a bigint never strictly equals a
      // number. Nothing is returned, so success tells no more than that the ids agreed.
      read(completed) {
        if (completed.broadcastId !== BigInt(broadcastId))
          throw invalidReply('completed conference broadcast does not match request');
      },
    },
  );

/**
 * A GET without a body: the ids stand in the path alone, and the page goes into the query.
 */
export const listOrganizerConferenceSessionBroadcasts = (
  conferenceId: number,
  sessionId: number,
  page?: ConferencePageRequest,
) =>
  apiCall('GET', path`/organizer/conferences/${conferenceId}/sessions/${sessionId}/broadcasts`, {
    query: pageQuery(page),
    reply: ListOrganizerConferenceSessionBroadcastsResponseSchema,
    read: parseBroadcastList,
  });
