import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

/** The hall in which a session takes place, as it is called now, else the room that its organizer has named. */
export const hallName = (
  { venue_id, room }: Pick<ConferenceSessionRecord, 'venue_id' | 'room'>,
  venues: readonly ConferenceVenueRecord[],
): string | undefined => venues.find((venue) => venue.venue_id === venue_id)?.name || room;
