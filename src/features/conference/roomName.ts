import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

/** Returns the room that the organizer has entered for a session, or else the current name of its venue. */
export const roomName = (
  { venue_id, room }: Pick<ConferenceSessionRecord, 'venue_id' | 'room'>,
  venues: readonly ConferenceVenueRecord[],
): string | undefined => room || venues.find((venue) => venue.venue_id === venue_id)?.name;

/** Fills in the current name of the venue for each session without a room. */
export const withRoomNames = (
  sessions: readonly ConferenceSessionRecord[],
  venues: readonly ConferenceVenueRecord[],
): ConferenceSessionRecord[] =>
  sessions.map((session) => ({ ...session, room: roomName(session, venues) }));
