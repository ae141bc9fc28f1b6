import { ConferenceVenueSchema } from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  CreateConferenceSessionRequestSchema,
  ListOrganizerConferenceSessionsResponseSchema,
  PublishConferenceSessionRequestSchema,
  UpdateConferenceSessionRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_session_pb.ts';
import {
  CreateConferenceVenueRequestSchema,
  UpdateConferenceVenueRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_venue_pb.ts';
import { ConferenceSessionSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { requireEtag } from '#transport/calls/requestValues.ts';
import { parseConferenceVenue } from './conference.ts';
import {
  type ConferenceSessionForm,
  conferenceSessionInput,
  type ConferenceVenueForm,
  conferenceVenueInput,
} from './forms.ts';
import { type ConferencePageRequest, pageQuery } from './pageQuery.ts';
import { parseConferenceSession, parseSessionList } from './session.ts';

const sessionsPath = (conferenceId: number) =>
  path`/organizer/conferences/${conferenceId}/sessions`;

const sessionPath = (conferenceId: number, sessionId: number) =>
  path`/organizer/conferences/${conferenceId}/sessions/${sessionId}`;

const venuePath = (conferenceId: number, venueId: number) =>
  path`/organizer/conferences/${conferenceId}/venues/${venueId}`;

export const listOrganizerConferenceSessions = (
  conferenceId: number,
  page?: ConferencePageRequest,
) =>
  apiCall('GET', sessionsPath(conferenceId), {
    query: pageQuery(page),
    reply: ListOrganizerConferenceSessionsResponseSchema,
    read: parseSessionList,
  });

/** Creates a session. Each retry must send the same key, so that only one session is created. */
export const createConferenceSession = async (
  conferenceId: number,
  session: ConferenceSessionForm,
  key: string,
) =>
  apiCall('POST', sessionsPath(conferenceId), {
    body: messageBody(CreateConferenceSessionRequestSchema, {
      conferenceId: BigInt(conferenceId),
      session: conferenceSessionInput(session),
      idempotency: { key },
    }),
    reply: ConferenceSessionSchema,
    read: parseConferenceSession,
  });

export const updateConferenceSession = async (
  conferenceId: number,
  sessionId: number,
  session: ConferenceSessionForm,
  expectedEtag: string,
) =>
  apiCall('PUT', sessionPath(conferenceId, sessionId), {
    body: messageBody(UpdateConferenceSessionRequestSchema, {
      conferenceId: BigInt(conferenceId),
      sessionId: BigInt(sessionId),
      session: conferenceSessionInput(session),
      expectedEtag: requireEtag(expectedEtag),
    }),
    reply: ConferenceSessionSchema,
    read: parseConferenceSession,
  });

export const deleteConferenceSession = async (
  conferenceId: number,
  sessionId: number,
  expectedEtag: string,
) =>
  apiCall('DELETE', sessionPath(conferenceId, sessionId), {
    query: { expected_etag: requireEtag(expectedEtag) },
  });

/** Publishes a session, or hides the session from the audience if `published` is false. */
export const publishConferenceSession = async (
  conferenceId: number,
  sessionId: number,
  published: boolean,
  expectedEtag: string,
) =>
  apiCall('POST', `${sessionPath(conferenceId, sessionId)}:publish`, {
    body: messageBody(PublishConferenceSessionRequestSchema, {
      conferenceId: BigInt(conferenceId),
      sessionId: BigInt(sessionId),
      published,
      expectedEtag: requireEtag(expectedEtag),
    }),
    reply: ConferenceSessionSchema,
    read: parseConferenceSession,
  });

/** Creates a venue. Each retry must send the same key, so that only one venue is created. */
export const createConferenceVenue = (
  conferenceId: number,
  venue: ConferenceVenueForm,
  key: string,
) =>
  apiCall('POST', path`/organizer/conferences/${conferenceId}/venues`, {
    body: messageBody(CreateConferenceVenueRequestSchema, {
      conferenceId: BigInt(conferenceId),
      venue: conferenceVenueInput(venue),
      idempotency: { key },
    }),
    reply: ConferenceVenueSchema,
    read: parseConferenceVenue,
  });

export const updateConferenceVenue = async (
  conferenceId: number,
  venueId: number,
  venue: ConferenceVenueForm,
  expectedEtag: string,
) =>
  apiCall('PUT', venuePath(conferenceId, venueId), {
    body: messageBody(UpdateConferenceVenueRequestSchema, {
      conferenceId: BigInt(conferenceId),
      venueId: BigInt(venueId),
      venue: conferenceVenueInput(venue),
      expectedEtag: requireEtag(expectedEtag),
    }),
    reply: ConferenceVenueSchema,
    read: parseConferenceVenue,
  });

export const deleteConferenceVenue = async (
  conferenceId: number,
  venueId: number,
  expectedEtag: string,
) =>
  apiCall('DELETE', venuePath(conferenceId, venueId), {
    query: { expected_etag: requireEtag(expectedEtag) },
  });
