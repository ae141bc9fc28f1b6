/*
 * Lets organizers list, create, change, publish and delete the sessions of a conference. Input is
 * checked against the conference before anything is stored, and changes to an existing session
 * must name the etag that the caller last saw. Updating and publishing share one path through this
 * check and differ only in the fields they replace. Deleting makes the same check itself and then
 * hands over to the code that forgets a session.
 */
import {
  type ConferenceSessionInput,
  CreateConferenceSessionRequestSchema,
  DeleteConferenceSessionRequestSchema,
  DeleteConferenceSessionResponseSchema,
  ListOrganizerConferenceSessionsResponseSchema,
  PublishConferenceSessionRequestSchema,
  UpdateConferenceSessionRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_session_pb.ts';
import {
  type ConferenceSession,
  ConferenceSessionSchema,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { expectEtag, nextEtag } from '../ground/etags.ts';
import { read, reply, required } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { addSession } from './addConference.ts';
import { broadcastsOf } from './broadcasts.ts';
import { forgetSession } from './forgetSession.ts';
import { organizedConference, organizedSession } from './organized.ts';
import { notFound, presentSession, sessionPage, sessionsOf, wantedPage } from './programme.ts';

/** The sessions of a conference, as its organizers change them. */
export const ownSessions: Family = (ground) => {
  const { sessions, venues } = ground.shelves;

  // Answers with the presented form of a session rather than the stored record.
  const shown = (owner: number, session: ConferenceSession) =>
    reply(ConferenceSessionSchema, presentSession(ground, owner, session));

  /** What an organizer says of a session, which begins some time and takes place in a hall of its conference. */
  function aboutSession(
    owner: number,
    conferenceId: bigint,
    input: ConferenceSessionInput | undefined,
  ) {
    // The type name is dropped because these fields are spread into records of another type: a
    // ConferenceSessionInput would otherwise rename the stored ConferenceSession.
    const { $typeName: _, ...about } = required(input, 'session');
    required(about.startsAt, 'session.starts_at');
    // Both fields are taken out and put back by name, so their keys exist even if the input leaves
    // them unset. Spread over the stored session, an explicit undefined replaces the old value,
    // while a missing key would leave it standing.
    const { venueId, endsAt } = about;
    // A hall that does not exist fails the same test as one of another conference, since undefined
    // differs from the conference id. Both are reported as not found. Naming no hall at all is
    // allowed.
    const isElsewhere =
      venueId !== undefined && venues.find(owner, venueId)?.conferenceId !== conferenceId;
    if (isElsewhere) throw notFound('venue_');
    // Who names no hall takes the session out of the one where it was, and who names no end takes that away.
    return { ...about, venueId, endsAt };
  }

  // Replaces some fields of a session if nobody has changed it since the caller read it. `changes`
  // runs before anything is stored, so when it throws, the session and its etag stay as they were.
  function change(
    asked: Asked,
    expectedEtag: string,
    changes: (owner: number, session: ConferenceSession) => Partial<ConferenceSession>,
  ) {
    const { owner, session } = organizedSession(ground, asked);
    expectEtag(session, expectedEtag, 'CONFERENCE_SESSION_CHANGED');
    // The new etag comes last, so the changed fields cannot override it. It differs for the next
    // caller, whose old etag is then refused.
    const changed = { ...session, ...changes(owner, session), etag: nextEtag(session) };
    return shown(owner, sessions.put(owner, session.sessionId, changed));
  }

  function list(asked: Asked) {
    const { owner, conference } = organizedConference(ground, asked);
    const all = sessionsOf(ground, owner, conference, 'organizer');
    const page = sessionPage(all, wantedPage(asked));
    return reply(ListOrganizerConferenceSessionsResponseSchema, { sessions: page });
  }

  // The conference comes from the path and is written after the input, and the same id is used to
  // check the hall.
  function make(asked: Asked) {
    const { session } = read(CreateConferenceSessionRequestSchema, asked);
    const { owner, conference } = organizedConference(ground, asked);
    const { conferenceId } = conference;
    const about = aboutSession(owner, conferenceId, session);
    return shown(owner, addSession(ground, owner, { ...about, conferenceId }));
  }

  function update(asked: Asked) {
    const wanted = read(UpdateConferenceSessionRequestSchema, asked);
    return change(asked, wanted.expectedEtag, (owner, { conferenceId }) =>
      aboutSession(owner, conferenceId, wanted.session),
    );
  }

  // Touches nothing but the published flag, in both directions: false takes a session back from
  // the audience.
  function publish(asked: Asked) {
    const { expectedEtag, published } = read(PublishConferenceSessionRequestSchema, asked);
    return change(asked, expectedEtag, () => ({ published }));
  }

  // Checks the etag and then whether a broadcast is live, and forgets the session only after both.
  // Otherwise a broadcast could lose its session while somebody is still sending.
  function remove(asked: Asked) {
    const { expectedEtag } = read(DeleteConferenceSessionRequestSchema, asked);
    const { owner, session } = organizedSession(ground, asked);
    expectEtag(session, expectedEtag, 'CONFERENCE_SESSION_CHANGED');
    const broadcasts = broadcastsOf(ground, owner, session.sessionId);
    if (broadcasts.some(({ live }) => live))
      throw new Refusal(400, 'CONFERENCE_SESSION_LIVE', 'End its broadcast first');
    forgetSession(ground, owner, session);
    return reply(DeleteConferenceSessionResponseSchema);
  }

  return {
    calls: [
      ['GET', '/organizer/conferences/{conference}/sessions', 'user', list],
      ['POST', '/organizer/conferences/{conference}/sessions', 'user', make],
      ['PUT', '/organizer/conferences/{conference}/sessions/{session}', 'user', update],
      ['DELETE', '/organizer/conferences/{conference}/sessions/{session}', 'user', remove],
      ['POST', '/organizer/conferences/{conference}/sessions/{session}:publish', 'user', publish],
    ],
  };
};
