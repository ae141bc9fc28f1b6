import {
  type Conference,
  ConferenceStatus,
  GetConferenceResponseSchema,
  ListConferencesResponseSchema,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import { ListConferenceSessionsResponseSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import {
  conferencePage,
  presentConference,
  publishedConference,
  sessionPage,
  sessionsOf,
  wantedPage,
} from './programme.ts';

/** Nothing as long as its days are not known. */
const firstDay = ({ startsOn }: Conference) => Number(startsOn?.seconds ?? 0);

/** Conferences as anybody sees them. */
export const conferences: Family = (ground) => {
  const { shelves } = ground;

  function list(asked: Asked) {
    const published = shelves.conferences
      .all()
      .filter(({ item }) => item.status === ConferenceStatus.PUBLISHED)
      .map(({ uid, item }) => presentConference(ground, uid, item))
      // What comes next stands first.
      .toSorted((one, other) => firstDay(other) - firstDay(one));
    const { page, pageInfo } = cursorPage(published, wantedPage(asked));
    return reply(ListConferencesResponseSchema, { conferences: page, pageInfo });
  }

  function one(asked: Asked) {
    const { uid, conference } = publishedConference(ground, asked);
    return reply(GetConferenceResponseSchema, conferencePage(ground, uid, conference));
  }

  function sessions(asked: Asked) {
    const { uid, conference } = publishedConference(ground, asked);
    const page = sessionPage(sessionsOf(ground, uid, conference), wantedPage(asked));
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
