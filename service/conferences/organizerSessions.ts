/*
 * Lets organizers list, create, update, publish and delete the sessions of their conferences. The
 * handlers first resolve the conference or session through the access helpers and then work on the
 * collections of the context. Requests that alter or delete an existing session carry the etag
 * that the client last saw, so that a change based on outdated data is refused. Updating and
 * publishing share one path, which stores the session under a new etag, while deletion makes its
 * own checks.
 */
import {
  type ConferenceSessionInput,
  CreateConferenceSessionRequestSchema,
  DeleteConferenceSessionRequestSchema,
  DeleteConferenceSessionResponseSchema,
  ListOrganizerConferenceSessionsResponseSchema,
  PublishConferenceSessionRequestSchema,
  UpdateConferenceSessionRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_session_pb.ts';
import {
  type ConferenceSession,
  ConferenceSessionSchema,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Controller } from '../controller.ts';
import { expectEtag, nextEtag } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply, required } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { addSession } from './addConference.ts';
import { broadcastsOf } from './broadcasts.ts';
import {
  conferenceNotFound,
  presentSession,
  sessionPage,
  sessionsOf,
  wantedPage,
} from './conferenceViews.ts';
import { organizedConference, organizedSession } from './organizerAccess.ts';
import { removeConferenceSession } from './removeConferenceSession.ts';

export const organizerSessions: Controller = (context) => {
  const { sessions, venues } = context.collections;

  // Answers use the organizer's view of a session, also right after it has been stored.
  const shown = (owner: number, session: ConferenceSession) =>
    reply(ConferenceSessionSchema, presentSession(context, owner, session, 'organizer'));

  /**
   * Returns the fields of a session from a request. Throws if the start is missing or the venue belongs to another
   * conference.
   */
  function aboutSession(
    owner: number,
    conferenceId: bigint,
    input: ConferenceSessionInput | undefined,
  ) {
    const { $typeName: _, ...about } = required(input, 'session');
    required(about.startsAt, 'session.starts_at');
    const { venueId, endsAt } = about;
    // A venue that does not exist is refused in the same way, because the ID of its conference is
    // then `undefined`. A session without a venue passes.
    const isElsewhere =
      venueId !== undefined && venues.find(owner, venueId)?.conferenceId !== conferenceId;
    if (isElsewhere) throw conferenceNotFound('venue_');
    // If the venue or the end is missing in the request, it is removed from the session.
    return { ...about, venueId, endsAt };
  }

  // Replaces a session after checking its etag. `changes` receives the stored session and returns
  // only the fields to overwrite. If it throws, nothing has been stored yet.
  function change(
    call: ApiRequest,
    expectedEtag: string,
    changes: (session: ConferenceSession) => Partial<ConferenceSession>,
  ) {
    const session = organizedSession(context, call);
    expectEtag(session, expectedEtag, 'CONFERENCE_SESSION_CHANGED');
    // The order matters: the changes override the stored fields, and the new etag comes last so
    // that no change can replace it.
    const changed = { ...session, ...changes(session), etag: nextEtag(session) };
    return shown(call.uid, sessions.put(call.uid, session.sessionId, changed));
  }

  function list(call: ApiRequest) {
    const conference = organizedConference(context, call);
    const all = sessionsOf(context, call.uid, conference, 'organizer');
    const page = sessionPage(all, wantedPage(call));
    return reply(ListOrganizerConferenceSessionsResponseSchema, { sessions: page });
  }

  function make(call: ApiRequest) {
    const { session } = read(CreateConferenceSessionRequestSchema, call);
    const { conferenceId } = organizedConference(context, call);
    const fields = aboutSession(call.uid, conferenceId, session);
    // Puts `conferenceId` last, so that the session lands in the conference from the path, which
    // was looked up for this organizer.
    return shown(call.uid, addSession(context, call.uid, { ...fields, conferenceId }));
  }

  function update(call: ApiRequest) {
    const request = read(UpdateConferenceSessionRequestSchema, call);
    // Takes the conference from the stored session, so the venue is checked against the conference
    // to which the session really belongs.
    return change(call, request.expectedEtag, ({ conferenceId }) =>
      aboutSession(call.uid, conferenceId, request.session),
    );
  }

  function publish(call: ApiRequest) {
    const { expectedEtag, published } = read(PublishConferenceSessionRequestSchema, call);
    return change(call, expectedEtag, () => ({ published }));
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteConferenceSessionRequestSchema, call);
    const session = organizedSession(context, call);
    expectEtag(session, expectedEtag, 'CONFERENCE_SESSION_CHANGED');
    const broadcasts = broadcastsOf(context, call.uid, session.sessionId);
    // A session cannot be deleted while one of its broadcasts is live. This is checked before
    // anything is removed, so a refused request leaves the session as it was.
    if (broadcasts.some(({ live }) => live))
      throw new HttpError(400, 'CONFERENCE_SESSION_LIVE', 'End the broadcast of the session first');
    removeConferenceSession(context, call.uid, session);
    return reply(DeleteConferenceSessionResponseSchema);
  }

  return {
    calls: [
      ['GET', '/organizer/conferences/{conference}/sessions', 'user', list],
      ['POST', '/organizer/conferences/{conference}/sessions', 'user', make],
      ['PUT', '/organizer/conferences/{conference}/sessions/{session}', 'user', update],
      ['DELETE', '/organizer/conferences/{conference}/sessions/{session}', 'user', remove],
      ['POST', '/organizer/conferences/{conference}/sessions/{session}:publish', 'user', publish],
    ],
  };
};
