/*
 * Lists, creates, reads and updates the conferences of the calling user. Conferences are stored
 * under the id of their organizer, so looking them up by the caller's id is also the check of
 * access. Each call turns the request into a message, works on the stored conference and answers
 * with the organizer's view of it.
 */
import { ConferenceSchema } from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  CreateConferenceRequestSchema,
  CreateConferenceResponseSchema,
  GetOrganizerConferenceResponseSchema,
  ListMyConferencesResponseSchema,
  UpdateConferenceRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_pb.ts';
import type { Controller } from '../controller.ts';
import { expectEtag, withChanges } from '../core/etags.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { addConference } from './addConference.ts';
import { conferencePage, presentConference, wantedPage } from './conferenceViews.ts';
import { organizedConference } from './organizerAccess.ts';

/** Serves the conferences that a user organizes, including unpublished ones. */
export const organizer: Controller = (context) => {
  function list(call: ApiRequest) {
    const own = context.collections.conferences
      .of(call.uid)
      .map((conference) => presentConference(context, call.uid, conference, 'organizer'));
    // The page is cut from the complete list, so its cursor refers to the order in which the
    // collection returns the conferences.
    const { page, pageInfo } = cursorPage(own, wantedPage(call));
    return reply(ListMyConferencesResponseSchema, { conferences: page, pageInfo });
  }

  function one(call: ApiRequest) {
    const conference = organizedConference(context, call);
    const page = conferencePage(context, call.uid, conference, 'organizer');
    return reply(GetOrganizerConferenceResponseSchema, page);
  }

  function make(call: ApiRequest) {
    // The type name and the idempotency data belong to the request, so they are kept out of the
    // fields of the new conference.
    const { $typeName: _, idempotency: _key, ...about } = read(CreateConferenceRequestSchema, call);
    const conference = addConference(context, call.uid, about);
    return reply(CreateConferenceResponseSchema, { conference });
  }

  function update(call: ApiRequest) {
    const request = read(UpdateConferenceRequestSchema, call);
    const conference = organizedConference(context, call);
    const { $typeName: _, expectedEtag, status, ...about } = request;
    // Must come before the merge. Otherwise a client with an old copy would overwrite changes that
    // it has never seen.
    expectEtag(conference, expectedEtag, 'CONFERENCE_CHANGED');
    const { conferenceId } = conference;
    // The stored id follows the request's fields, so a request can't change it. A status of 0,
    // which is what a missing enum value is read as, keeps the stored status.
    const changed = withChanges(conference, {
      ...about,
      conferenceId,
      // The request contains the whole conference. A day that is missing in it is removed.
      startsOn: about.startsOn,
      endsOn: about.endsOn,
      status: status || conference.status,
    });
    context.collections.conferences.put(call.uid, conferenceId, changed);
    return reply(ConferenceSchema, presentConference(context, call.uid, changed, 'organizer'));
  }

  return {
    calls: [
      ['GET', '/organizer/conferences', 'user', list],
      ['POST', '/organizer/conferences', 'user', make],
      ['GET', '/organizer/conferences/{conference}', 'user', one],
      ['PUT', '/organizer/conferences/{conference}', 'user', update],
    ],
  };
};
