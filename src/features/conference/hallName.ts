import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

/** The room that the organizer of a session has named, else its hall, as that is called now. */
export const hallName = (
  { venue_id, room }: Pick<ConferenceSessionRecord, 'venue_id' | 'room'>,
  venues: readonly ConferenceVenueRecord[],
): string | undefined => room || venues.find((venue) => venue.venue_id === venue_id)?.name;

/** Everywhere in a programme, a session without a room of its own takes place in its hall as that is called now. */
export const inTheirHalls = (
  sessions: readonly ConferenceSessionRecord[],
  venues: readonly ConferenceVenueRecord[],
): ConferenceSessionRecord[] =>
  sessions.map((session) => ({ ...session, room: hallName(session, venues) }));
