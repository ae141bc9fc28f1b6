import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

/** The programme beside a session. The list of sessions is loaded part by part. */
export interface ConferenceScheduleModel {
  sessions: ConferenceSessionRecord[];
  venues: ConferenceVenueRecord[];
  loading: boolean;
  /** Set when the whole conference has been unpublished since it was loaded. */
  isGone: boolean;
  /** Error message, or an empty string. */
  error: string;
  errorCause?: unknown;
  hasMore: boolean;
  loadMore: () => void;
  /** Repeats the request that failed. */
  retry: () => void;
}
