/*
 * Lets organizers create, update and delete the venues of a conference. Updating and deleting
 * first fetch the venue through a shared check of its conference and etag, and answers that show a
 * venue include a freshly counted number of its sessions.
 */
import {
  type ConferenceVenue,
  ConferenceVenueSchema,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  CreateConferenceVenueRequestSchema,
  DeleteConferenceVenueRequestSchema,
  DeleteConferenceVenueResponseSchema,
  UpdateConferenceVenueRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_venue_pb.ts';
import type { Controller } from '../controller.ts';
import { expectEtag, nextEtag } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply, required } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { addVenue } from './addConference.ts';
import { conferenceNotFound, sessionsOf } from './conferenceViews.ts';
import { organizedConference } from './organizerAccess.ts';

export const organizerVenues: Controller = (context) => {
  const { venues } = context.collections;

  function sessionsIn(call: ApiRequest, venueId: bigint) {
    const conference = organizedConference(context, call);
    return sessionsOf(context, call.uid, conference, 'organizer').filter(
      (session) => session.venueId === venueId,
    );
  }

  // The count is worked out for each answer and overrides any value in the venue, so it cannot
  // become outdated when sessions move.
  const shown = (call: ApiRequest, venue: ConferenceVenue) =>
    reply(ConferenceVenueSchema, {
      ...venue,
      sessionCount: sessionsIn(call, venue.venueId).length,
    });

  function unchanged(call: ApiRequest, expectedEtag: string) {
    const conference = organizedConference(context, call);
    const venue = venues.find(call.uid, call.params.venue!);
    // Also covers a venue that does not exist, since `undefined` never equals the ID of a
    // conference. The etag is checked only afterwards, so a venue of another conference is
    // reported as not found.
    if (venue?.conferenceId !== conference.conferenceId) throw conferenceNotFound('venue_');
    expectEtag(venue, expectedEtag, 'CONFERENCE_VENUE_CHANGED');
    return venue;
  }

  function make(call: ApiRequest) {
    const { venue } = read(CreateConferenceVenueRequestSchema, call);
    const { conferenceId } = organizedConference(context, call);
    const { $typeName: _, ...about } = required(venue, 'venue');
    return shown(call, addVenue(context, call.uid, { ...about, conferenceId }));
  }

  function update(call: ApiRequest) {
    const request = read(UpdateConferenceVenueRequestSchema, call);
    const venue = unchanged(call, request.expectedEtag);
    const { $typeName: _, ...about } = required(request.venue, 'venue');
    // Fields from the request override the stored ones, and the etag comes last so that the
    // request cannot set it.
    const changed = { ...venue, ...about, etag: nextEtag(venue) };
    return shown(call, venues.put(call.uid, venue.venueId, changed));
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteConferenceVenueRequestSchema, call);
    const venue = unchanged(call, expectedEtag);
    // Deleting a venue in use would leave sessions with a `venueId` that leads nowhere, so its
    // sessions must be moved or deleted first.
    if (sessionsIn(call, venue.venueId).length > 0)
      throw new HttpError(400, 'CONFERENCE_VENUE_IN_USE', 'Sessions use this venue');
    venues.delete(call.uid, venue.venueId);
    return reply(DeleteConferenceVenueResponseSchema);
  }

  return {
    calls: [
      ['POST', '/organizer/conferences/{conference}/venues', 'user', make],
      ['PUT', '/organizer/conferences/{conference}/venues/{venue}', 'user', update],
      ['DELETE', '/organizer/conferences/{conference}/venues/{venue}', 'user', remove],
    ],
  };
};
