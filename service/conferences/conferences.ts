/*
 * Answers the public requests for the list of conferences, a single conference and its sessions.
 * The handlers take published conferences from the store, have the shared view functions shape
 * them and wrap the result in a response message. They name no viewer, so the default `audience`
 * applies and unpublished sessions and venues are left out, also from the counts.
 */
import {
  type Conference,
  ConferenceStatus,
  GetConferenceResponseSchema,
  ListConferencesResponseSchema,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import { ListConferenceSessionsResponseSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Controller } from '../controller.ts';
import { reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import {
  conferencePage,
  presentConference,
  publishedConference,
  sessionPage,
  sessionsOf,
  wantedPage,
} from './conferenceViews.ts';

/** Returns the first day of a conference in seconds since the epoch, or 0 if it has no date yet. */
const firstDay = ({ startsOn }: Conference) => Number(startsOn?.seconds ?? 0);

/** Serves the published conferences to everybody, also without an account. */
export const conferences: Controller = (context) => {
  const { collections } = context;

  function list(call: ApiRequest) {
    // Searches the conferences of all organizers. Each `uid` is needed to count the sessions in
    // that organizer's own collection.
    const published = collections.conferences
      .all()
      .filter(({ item }) => item.status === ConferenceStatus.PUBLISHED)
      .map(({ uid, item }) => presentConference(context, uid, item))
      // The latest conference comes first.
      .toSorted((one, other) => firstDay(other) - firstDay(one));
    // Pages are cut only after filtering and sorting, so they follow the displayed order.
    const { page, pageInfo } = cursorPage(published, wantedPage(call));
    return reply(ListConferencesResponseSchema, { conferences: page, pageInfo });
  }

  function one(call: ApiRequest) {
    const { uid, conference } = publishedConference(context, call);
    return reply(GetConferenceResponseSchema, conferencePage(context, uid, conference));
  }

  function sessions(call: ApiRequest) {
    // Throws a 404 error for an unknown or unpublished slug, so the code below can rely on a
    // conference.
    const { uid, conference } = publishedConference(context, call);
    const page = sessionPage(sessionsOf(context, uid, conference), wantedPage(call));
    return reply(ListConferenceSessionsResponseSchema, { sessions: page });
  }

  return {
    calls: [
      ['GET', '/conferences', 'anyone', list],
      ['GET', '/conferences/{slug}', 'anyone', one],
      ['GET', '/conferences/{slug}/sessions', 'anyone', sessions],
    ],
  };
};
