import { ConferenceSchema } from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  CreateConferenceRequestSchema,
  CreateConferenceResponseSchema,
  GetOrganizerConferenceResponseSchema,
  ListMyConferencesResponseSchema,
  UpdateConferenceRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { expectEtag, withChanges } from '../ground/etags.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { addConference } from './addConference.ts';
import { organizedBy, organizedConference } from './organized.ts';
import { conferencePage, presentConference, wantedPage } from './programme.ts';

/** The conferences that a user organizes, with what is not published yet. */
export const organizer: Family = (ground) => {
  function list(asked: Asked) {
    const own = organizedBy(ground, asked.uid).map(({ owner, conference }) =>
      presentConference(ground, owner, conference, 'organizer'),
    );
    const { page, pageInfo } = cursorPage(own, wantedPage(asked));
    return reply(ListMyConferencesResponseSchema, { conferences: page, pageInfo });
  }

  function one(asked: Asked) {
    const { owner, conference } = organizedConference(ground, asked);
    const page = conferencePage(ground, owner, conference, 'organizer');
    return reply(GetOrganizerConferenceResponseSchema, page);
  }

  function make(asked: Asked) {
    const {
      $typeName: _,
      idempotency: _key,
      ...about
    } = read(CreateConferenceRequestSchema, asked);
    const conference = addConference(ground, asked.uid, about);
    return reply(CreateConferenceResponseSchema, { conference });
  }

  function update(asked: Asked) {
    const wanted = read(UpdateConferenceRequestSchema, asked);
    const { owner, conference } = organizedConference(ground, asked);
    const { $typeName: _, expectedEtag, status, ...about } = wanted;
    expectEtag(conference, expectedEtag, 'CONFERENCE_CHANGED');
    const { conferenceId } = conference;
    const changed = withChanges(conference, {
      ...about,
      conferenceId,
      // A day that is not named any more is taken away.
      startsOn: about.startsOn,
      endsOn: about.endsOn,
      status: status || conference.status,
    });
    ground.shelves.conferences.put(owner, conferenceId, changed);
    return reply(ConferenceSchema, presentConference(ground, owner, changed, 'organizer'));
  }

  return {
    calls: [
      ['GET', '/organizer/conferences', 'user', list],
      ['POST', '/organizer/conferences', 'user', make],
      ['GET', '/organizer/conferences/{conference}', 'user', one],
      ['PUT', '/organizer/conferences/{conference}', 'user', update],
    ],
  };
};
