/*
 * Lets organizers create, change and delete the halls of a conference. Updating and deleting share
 * a check that the hall belongs to the conference in the path and still has the etag the caller
 * saw. Halls are tied to sessions through the venue id that sessions carry, which is used both to
 * count the sessions in a reply and to refuse deleting a hall in use.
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
import type { Asked, Family } from '../ground/calls.ts';
import { expectEtag, nextEtag } from '../ground/etags.ts';
import { read, reply, required } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { addVenue } from './addConference.ts';
import { organizedConference } from './organized.ts';
import { notFound, sessionsOf } from './programme.ts';

/** The halls of a conference, as its organizers change them. */
export const ownVenues: Family = (ground) => {
  const { venues } = ground.shelves;

  // Looks up the conference itself, so callers need only the request and the id. It filters the
  // organizer's view of the sessions, not the audience's.
  function sessionsIn(asked: Asked, venueId: bigint) {
    const { owner, conference } = organizedConference(ground, asked);
    return sessionsOf(ground, owner, conference, 'organizer').filter(
      (session) => session.venueId === venueId,
    );
  }

  // The number of sessions is counted for each reply and overrides what the record may hold,
  // because sessions move between halls without the hall being written.
  const shown = (asked: Asked, venue: ConferenceVenue) =>
    reply(ConferenceVenueSchema, {
      ...venue,
      sessionCount: sessionsIn(asked, venue.venueId).length,
    });

  // Finds the hall of the path for a caller who wants to change it. Halls are stored by owner, so
  // one of the owner's other conferences could be found here; it is reported as not found, as is a
  // missing one. The etag is compared last.
  function unchanged(asked: Asked, expectedEtag: string) {
    const { owner, conference } = organizedConference(ground, asked);
    const venue = venues.find(owner, asked.params.venue!);
    if (venue?.conferenceId !== conference.conferenceId) throw notFound('venue_');
    expectEtag(venue, expectedEtag, 'CONFERENCE_VENUE_CHANGED');
    return { owner, venue };
  }

  function make(asked: Asked) {
    const { venue } = read(CreateConferenceVenueRequestSchema, asked);
    const { owner, conference } = organizedConference(ground, asked);
    // The type name of the input must not travel into the record, which is of another type.
    const { $typeName: _, ...about } = required(venue, 'venue');
    const { conferenceId } = conference;
    return shown(asked, addVenue(ground, owner, { ...about, conferenceId }));
  }

  function update(asked: Asked) {
    const wanted = read(UpdateConferenceVenueRequestSchema, asked);
    const { owner, venue } = unchanged(asked, wanted.expectedEtag);
    const { $typeName: _, ...about } = required(wanted.venue, 'venue');
    // Later spreads win: fields of the input replace the stored ones, and the fresh etag replaces
    // both.
    const changed = { ...venue, ...about, etag: nextEtag(venue) };
    return shown(asked, venues.put(owner, venue.venueId, changed));
  }

  function remove(asked: Asked) {
    const { expectedEtag } = read(DeleteConferenceVenueRequestSchema, asked);
    const { owner, venue } = unchanged(asked, expectedEtag);
    // Sessions refer to their hall by id, so deleting one that is in use would leave them pointing
    // to nothing.
    if (sessionsIn(asked, venue.venueId).length > 0)
      throw new Refusal(400, 'CONFERENCE_VENUE_IN_USE', 'Sessions take place there');
    venues.delete(owner, venue.venueId);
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
