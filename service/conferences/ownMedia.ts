/*
 * Gives organizers access to the live media of a broadcast, either by naming a session or by
 * naming a hall together with a session. Both calls end in the same lookup, which finds the
 * session, chooses the broadcast and asks for access with an organizer's grant. The family also
 * registers how such grants are checked.
 */
import {
  JoinOrganizerConferenceSessionMediaRequestSchema,
  JoinOrganizerConferenceSessionMediaResponseSchema,
  JoinOrganizerConferenceVenueMediaRequestSchema,
  JoinOrganizerConferenceVenueMediaResponseSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { chosenBroadcast } from './broadcasts.ts';
import { accessTo } from './liveMedia.ts';
import { isOrganizerGranted, organizedSession, organizerGrant } from './organized.ts';

/** Where organizers send the picture and the sound of what they broadcast. */
export const ownMedia: Family = (ground) => {
  // Registered under the kind 'organizer' as soon as the family is set up, so the check is in
  // place before one of its calls can hand out a grant.
  ground.objects.grants.set('organizer', (about) => isOrganizerGranted(ground, about));

  // Without a wanted id, the choice of the broadcast is left to chosenBroadcast. The grant is tied
  // to the caller and the conference, not to the owner under whom the broadcast is stored.
  function join(asked: Asked, wanted?: bigint) {
    const { owner, conference, session } = organizedSession(ground, asked);
    const broadcast = chosenBroadcast(ground, owner, session.sessionId, wanted);
    return { access: accessTo(ground, asked, broadcast, organizerGrant(asked.uid, conference)) };
  }

  function joinSession(asked: Asked) {
    const { broadcastId } = read(JoinOrganizerConferenceSessionMediaRequestSchema, asked);
    return reply(JoinOrganizerConferenceSessionMediaResponseSchema, join(asked, broadcastId));
  }

  /** Here a hall sees what is broadcast from its session. */
  function joinVenue(asked: Asked) {
    const request = read(JoinOrganizerConferenceVenueMediaRequestSchema, asked);
    // The path of this call names a hall, while the lookup expects a session among the path
    // parameters. The session of the request is added there as text, so 42n becomes '42'.
    const params = { ...asked.params, session: String(request.sessionId) };
    const access = join({ ...asked, params }, request.broadcastId);
    return reply(JoinOrganizerConferenceVenueMediaResponseSchema, access);
  }

  const conference = '/organizer/conferences/{conference}';
  return {
    calls: [
      ['POST', `${conference}/sessions/{session}:join-media`, 'user', joinSession],
      ['POST', `${conference}/venues/{venue}:join-media`, 'user', joinVenue],
    ],
  };
};
