/*
 * Lists, creates and updates conferences on behalf of administrators. `toMembers` turns the input
 * into message members for both create and update, and `mapAdminConference` turns the conferences
 * in all three replies into records with plain numbers as IDs. An update also sends the conference
 * ID, a status and an etag, so the caller must hold an etag before it can update.
 */
import { type ConferenceRecord, parseConferenceRecord } from '#models/conferences/conference.ts';
import { type ConferencePageRequest, pageQuery } from '#models/conferences/pageQuery.ts';
import {
  type AdminConference,
  AdminCreateConferenceRequestSchema,
  AdminCreateConferenceResponseSchema,
  AdminListConferencesResponseSchema,
  AdminUpdateConferenceRequestSchema,
  AdminUpdateConferenceResponseSchema,
} from '#schema/vorlane/conference/v1/admin_pb.ts';
import { ConferenceStatus } from '#schema/vorlane/conference/v1/conference_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { dateTextToTimestamp, requireEtag } from '#transport/calls/requestValues.ts';

/**
 * Joins the shared `ConferenceRecord` with contact data of the people who run the conference. An
 * email or phone is left undefined, not empty, when the reply has no text for it.
 */
export interface AdminConferenceRecord {
  conference: ConferenceRecord;
  organizer_user_id: number;
  organizer_email?: string;
  organizer_phone?: string;
  additional_administrators: {
    user_id: number;
    username: string;
    email?: string;
    phone?: string;
  }[];
}

/**
 * User IDs may be numbers or decimal text, since `BigInt` takes both. `toMembers` converts them,
 * and turns the two dates from text into timestamps.
 */
export interface AdminConferenceInput {
  slug: string;
  name: string;
  description?: string;
  location?: string;
  time_zone: string;
  starts_on: string;
  ends_on: string;
  organizer_user_id: string | number;
  additional_administrator_user_ids: (string | number)[];
  organizer_display_name?: string;
  cover_image_url?: string;
  website_url?: string;
}

function mapAdminConference(admin?: AdminConference): AdminConferenceRecord {
  const { conference, organizerUserId, organizerEmail, organizerPhone, additionalAdministrators } =
    requirePart(admin, 'conference');
  // `||` turns an empty text into undefined, where `??` would keep it. Callers can therefore test
  // the optional fields for undefined alone. `username` has no such step and is passed on as
  // received.
  return {
    conference: parseConferenceRecord(conference),
    organizer_user_id: toSafeInteger(organizerUserId, 'organizer_user_id'),
    organizer_email: organizerEmail || undefined,
    organizer_phone: organizerPhone || undefined,
    additional_administrators: additionalAdministrators.map(
      ({ userId, username, email, phone }) => ({
        user_id: toSafeInteger(userId, 'user_id'),
        username,
        email: email || undefined,
        phone: phone || undefined,
      }),
    ),
  };
}

/**
 * `BigInt` turns both 42 and "42" into 42n but throws for 1.5 or "abc", so such an ID stops the
 * request before it is sent. Passing `BigInt` straight to `map` works because it ignores the index
 * that `map` adds as second argument.
 */
const toMembers = (input: AdminConferenceInput) => ({
  slug: input.slug,
  name: input.name,
  description: input.description,
  location: input.location,
  timeZone: input.time_zone,
  startsOn: dateTextToTimestamp(input.starts_on),
  endsOn: dateTextToTimestamp(input.ends_on),
  organizerUserId: BigInt(input.organizer_user_id),
  organizerDisplayName: input.organizer_display_name,
  coverImageUrl: input.cover_image_url,
  websiteUrl: input.website_url,
  additionalAdministrators: { userIds: input.additional_administrator_user_ids.map(BigInt) },
});

export const adminListConferences = (page?: ConferencePageRequest) =>
  apiCall('GET', '/admin/conferences', {
    query: pageQuery(page),
    reply: AdminListConferencesResponseSchema,
    // Nothing here catches an error from the mapper, so one conference that can't be converted
    // fails the whole page.
    read: ({ conferences, pageInfo }) =>
      toCursorPage(conferences.map(mapAdminConference), pageInfo),
  });

/**
 * Awaits nothing, but `toMembers` runs while the arguments are built and may throw. `async` turns
 * that into a rejected promise, which callers can handle in the same place as a failed request.
 */
export const adminCreateConference = async (input: AdminConferenceInput) =>
  apiCall('POST', '/admin/conferences', {
    body: messageBody(AdminCreateConferenceRequestSchema, toMembers(input)),
    reply: AdminCreateConferenceResponseSchema,
    read: ({ conference }) => mapAdminConference(conference),
  });

/** Updates a conference. Without a `status`, the conference becomes a draft again. */
export const adminUpdateConference = async (
  conferenceId: number,
  { status = 'draft', ...input }: AdminConferenceInput & { status?: 'draft' | 'published' },
  etag: string,
) =>
  apiCall('POST', path`/admin/conferences/${conferenceId}:update`, {
    body: messageBody(AdminUpdateConferenceRequestSchema, {
      ...toMembers(input),
      conferenceId: BigInt(conferenceId),
      expectedEtag: requireEtag(etag),
      status: status === 'published' ? ConferenceStatus.PUBLISHED : ConferenceStatus.DRAFT,
    }),
    reply: AdminUpdateConferenceResponseSchema,
    read: ({ conference }) => mapAdminConference(conference),
  });
