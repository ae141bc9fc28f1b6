/*
 * Defines which members of the conference, session and venue records a form carries, and turns
 * filled forms into the input of request messages. The form types are picked from the records, so
 * a renamed record member causes a type error here. The converters map the names to those of the
 * messages, date texts to timestamps, and the status of a session to its enum value. Members that
 * a form leaves out mostly pass through as undefined.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { t } from '#i18n/texts.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import type { UpdateConferenceRequestSchema } from '#schema/vorlane/conference/v1/organizer_pb.ts';
import type { ConferenceSessionInputSchema } from '#schema/vorlane/conference/v1/organizer_session_pb.ts';
import type { ConferenceVenueInputSchema } from '#schema/vorlane/conference/v1/organizer_venue_pb.ts';
import { ConferenceSessionStatus } from '#schema/vorlane/conference/v1/session_pb.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from './conference.ts';
import { optionalId } from './ids.ts';
import type { ConferenceSessionRecord } from './session.ts';

/** A part of the record `Whole`. The members `Needed` are required, and the members `Free` are optional. */
type Form<Whole, Needed extends keyof Whole, Free extends keyof Whole> = Pick<Whole, Needed> &
  Partial<Pick<Whole, Free>>;

/** The data of a session that an organizer can edit. */
export type ConferenceSessionForm = Form<
  ConferenceSessionRecord,
  'title' | 'starts_at',
  'description' | 'track' | 'room' | 'speakers' | 'ends_at' | 'time_zone' | 'status' | 'venue_id'
>;

/** The data of a venue that an organizer can edit. */
export type ConferenceVenueForm = Form<
  ConferenceVenueRecord,
  'slug' | 'name',
  'description' | 'location' | 'cover_image_url' | 'sort_order' | 'published'
>;

/**
 * The optional members that both conference forms share. `aboutConference` copies them one by one,
 * so a member added here must be added there as well. The compiler doesn't notice if it is
 * missing, and the value would never reach the request.
 */
type AboutConference =
  | 'description'
  | 'location'
  | 'organizer_display_name'
  | 'cover_image_url'
  | 'website_url'
  | 'starts_on'
  | 'ends_on';

/**
 * The values for changing a conference. They need a status but have no slug.
 */
export type ConferenceFormValues = Form<
  ConferenceRecord,
  'name' | 'time_zone' | 'status',
  AboutConference
>;

/**
 * The values for a new conference. They need a slug but have no status, so the request to create
 * one doesn't set a status.
 */
export type NewConferenceForm = Form<
  ConferenceRecord,
  'slug' | 'name' | 'time_zone',
  AboutConference
>;

/**
 * Fills two gaps in a form: a missing status is sent as "scheduled", and missing speakers as an
 * empty list. Without a start time it throws, so callers must build the input before they send
 * anything.
 */
export function conferenceSessionInput(
  session: ConferenceSessionForm,
): MessageInitShape<typeof ConferenceSessionInputSchema> {
  // A text that is no date, such as "soon", gives no timestamp and ends in the error below. The
  // message is translated because it names something the organizer can correct.
  const startsAt = dateTextToTimestamp(session.starts_at);
  if (!startsAt) throw new Error(t('conference.manage.startTimeRequired'));
  return {
    title: session.title,
    description: session.description,
    track: session.track,
    room: session.room,
    speakers: (session.speakers ?? []).map(({ name, affiliation, title, speaker_id }) => ({
      name,
      affiliation,
      title,
      speakerId: speaker_id,
    })),
    startsAt,
    endsAt: dateTextToTimestamp(session.ends_at),
    timeZone: session.time_zone,
    status: enumValue(ConferenceSessionStatus, session.status ?? 'scheduled'),
    venueId: optionalId(session.venue_id),
  };
}

/**
 * Sets no defaults: a sort order of 0 and a `published` of false are passed on as they are, and
 * missing members stay undefined.
 */
export const conferenceVenueInput = (
  venue: ConferenceVenueForm,
): MessageInitShape<typeof ConferenceVenueInputSchema> => ({
  slug: venue.slug,
  name: venue.name,
  description: venue.description,
  location: venue.location,
  coverImageUrl: venue.cover_image_url,
  sortOrder: venue.sort_order,
  published: venue.published,
});

/** Returns the part that the requests for creating and for changing a conference have in common. */
export const aboutConference = (
  conference: Form<ConferenceRecord, 'name' | 'time_zone', AboutConference>,
): Omit<MessageInitShape<typeof UpdateConferenceRequestSchema>, '$typeName'> => ({
  name: conference.name,
  timeZone: conference.time_zone,
  description: conference.description,
  location: conference.location,
  organizerDisplayName: conference.organizer_display_name,
  coverImageUrl: conference.cover_image_url,
  websiteUrl: conference.website_url,
  startsOn: dateTextToTimestamp(conference.starts_on),
  endsOn: dateTextToTimestamp(conference.ends_on),
});
