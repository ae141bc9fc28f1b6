import {
  GetOrganizerConferenceResponseSchema,
  ListMyConferencesResponseSchema,
} from '#schema/vorlane/conference/v1/organizer_pb.ts';
import type { Asked } from '../ground/asked.ts';
import type { Family } from '../ground/calls.ts';
import { reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { conferencePage, presentConference } from './programme.ts';
import { wantedPage } from './wantedPage.ts';

/** The conferences that a user organizes, with what is not published yet. */
export const organizer: Family = (ground) => {
  const { shelves } = ground;

  function list(asked: Asked) {
    const own = shelves.conferences
      .of(asked.uid)
      .map((conference) => presentConference(ground, asked.uid, conference, 'organizer'));
    const { page, pageInfo } = cursorPage(own, wantedPage(asked));
    return reply(ListMyConferencesResponseSchema, { conferences: page, pageInfo });
  }

  function one({ uid, params }: Asked) {
    const conference = shelves.conferences.get(uid, params.conference!);
    const page = conferencePage(ground, uid, conference, 'organizer');
    return reply(GetOrganizerConferenceResponseSchema, page);
  }

  return {
    calls: [
      ['GET', '/organizer/conferences', 'user', list],
      ['GET', '/organizer/conferences/{conference}', 'user', one],
    ],
  };
};
