import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

/** The programme beside a session, loaded part by part. */
export interface ConferenceScheduleModel {
  sessions: ConferenceSessionRecord[];
  venues: ConferenceVenueRecord[];
  loading: boolean;
  /** The organizers have taken back the whole event since it was read. */
  isGone: boolean;
  /** Empty when nothing failed. */
  error: string;
  errorCause?: unknown;
  hasMore: boolean;
  loadMore: () => void;
  /** Reads the part again that could not be read. */
  retry: () => void;
}
