import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type Conference,
  ConferenceStatus as ConferenceStatusEnum,
  type ConferenceVenue,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import type { ConferenceSessionList } from '#schema/vorlane/conference/v1/session_pb.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { type ConferenceSessionRecord, parseConferenceSession } from './session.ts';

export interface ConferenceRecord {
  conference_id: number;
  /** The name of the conference in public URLs. */
  slug: string;
  name: string;
  /** Markdown. Its front matter can contain the guests and the poster. */
  description: string;
  cover_image_url?: string;
  website_url?: string;
  location?: string;
  /** An IANA name such as "Asia/Tokyo", or an empty string. */
  time_zone: string;
  /** The first day in ISO 8601. `ends_on` is the last day. */
  starts_on?: string;
  ends_on?: string;
  status: WordOf<typeof ConferenceStatusEnum>;
  organizer_display_name?: string;
  session_count: number;
  /** Sent back with every change. The service refuses the change if somebody else has edited the conference. */
  etag: string;
}

/** A hall or stage of a conference. */
export interface ConferenceVenueRecord {
  venue_id: number;
  conference_id: number;
  slug: string;
  name: string;
  description?: string;
  location?: string;
  cover_image_url?: string;
  sort_order: number;
  published: boolean;
  session_count: number;
  etag: string;
}

/** A conference with its venues and the first page of its sessions. */
export interface ConferencePage {
  conference: ConferenceRecord;
  sessions: ConferenceSessionRecord[];
  /** Empty if there are no more sessions. */
  sessions_next_page_token: string;
  venues: ConferenceVenueRecord[];
}

export function parseConferenceRecord(conference?: Conference): ConferenceRecord {
  const slug = requirePart(conference?.slug, 'conference.slug');
  const { conferenceId, status, ...known } = conference!;
  return {
    conference_id: toSafeInteger(conferenceId, 'id'),
    slug,
    name: known.name,
    description: known.description,
    cover_image_url: known.coverImageUrl || undefined,
    website_url: known.websiteUrl || undefined,
    location: known.location || undefined,
    time_zone: known.timeZone,
    starts_on: timestampToIso(known.startsOn),
    ends_on: timestampToIso(known.endsOn),
    status: enumWord(ConferenceStatusEnum, status) ?? 'draft',
    organizer_display_name: known.organizerDisplayName || undefined,
    session_count: known.sessionCount,
    etag: known.etag,
  };
}

export const parseConferenceVenue = (venue: ConferenceVenue): ConferenceVenueRecord => ({
  venue_id: toSafeInteger(venue.venueId, 'id'),
  conference_id: toSafeInteger(venue.conferenceId, 'id'),
  slug: venue.slug,
  name: venue.name,
  description: venue.description || undefined,
  location: venue.location || undefined,
  cover_image_url: venue.coverImageUrl || undefined,
  sort_order: venue.sortOrder,
  published: venue.published,
  session_count: venue.sessionCount,
  etag: venue.etag,
});

/** Reads a conference with its venues and sessions. The audience and the organizers get the same kind of response. */
export const parseConferencePage = ({
  conference,
  sessions,
  venues,
}: {
  conference?: Conference;
  sessions?: ConferenceSessionList;
  venues: ConferenceVenue[];
}): ConferencePage => ({
  conference: parseConferenceRecord(conference),
  sessions: (sessions?.sessions ?? []).map(parseConferenceSession),
  sessions_next_page_token: sessions?.pageInfo?.nextPageToken ?? '',
  venues: venues.map(parseConferenceVenue),
});
