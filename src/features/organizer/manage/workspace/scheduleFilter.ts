/*
 * Turns text into a schedule filter and picks the sessions that match it.
 */
import { parsePositiveIntegerParam } from '#features/conference/positiveInteger.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

/** The sessions that the schedule shows: all, those without a venue, or those of the venue with this id. */
export type ScheduleFilter = 'all' | 'unassigned' | number;

export const parseScheduleFilter = (
  text: string | null,
  venues: readonly Pick<ConferenceVenueRecord, 'venue_id'>[],
): ScheduleFilter => {
  if (text === 'unassigned') return text;
  const id = parsePositiveIntegerParam(text);
  // Text that names none of these venues, such as the id of a deleted one, falls back to 'all'. A
  // match proves that id is a number, which justifies the assertion.
  return venues.some(({ venue_id }) => venue_id === id) ? id! : 'all';
};

export const sessionsIn = <Session extends Pick<ConferenceSessionRecord, 'venue_id'>>(
  sessions: readonly Session[],
  filter: ScheduleFilter,
): readonly Session[] => {
  if (filter === 'all') return sessions;
  // A session without a venue has an undefined venue_id, so one strict comparison serves both
  // cases.
  const venueId = filter === 'unassigned' ? undefined : filter;
  return sessions.filter(({ venue_id }) => venue_id === venueId);
};
