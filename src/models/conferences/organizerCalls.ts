/*
 * Loads conferences for their organizer, either as a page of a list or one at a time with its
 * venues and sessions. Both calls leave the reading of the reply to the parsers that also define
 * the record types.
 */
import {
  GetOrganizerConferenceResponseSchema,
  ListMyConferencesResponseSchema,
} from '#schema/vorlane/conference/v1/organizer_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { parseConferencePage, parseConferenceRecord } from './conference.ts';
import { type ConferencePageRequest, pageQuery } from './pageQuery.ts';

/** Lists the conferences that the user organizes. */
export const listMyConferences = (page?: ConferencePageRequest) =>
  apiCall('GET', '/organizer/conferences', {
    query: pageQuery(page),
    reply: ListMyConferencesResponseSchema,
    read: ({ conferences, pageInfo }) =>
      toCursorPage(conferences.map(parseConferenceRecord), pageInfo),
  });

/**
 * Brings only the first page of sessions. Callers that need more continue from
 * `sessions_next_page_token`.
 */
export const getOrganizerConference = (conferenceId: number) =>
  apiCall('GET', path`/organizer/conferences/${conferenceId}`, {
    reply: GetOrganizerConferenceResponseSchema,
    read: parseConferencePage,
  });
