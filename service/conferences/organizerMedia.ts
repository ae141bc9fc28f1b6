import {
  JoinOrganizerConferenceSessionMediaRequestSchema,
  JoinOrganizerConferenceSessionMediaResponseSchema,
  JoinOrganizerConferenceVenueMediaRequestSchema,
  JoinOrganizerConferenceVenueMediaResponseSchema,
} from '#schema/vorlane/conference/v1/media_pb.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { broadcastsOf, chosenBroadcast } from './broadcasts.ts';
import { accessTo } from './liveMedia.ts';
import { organizedSession } from './organizerAccess.ts';

/** Gives organizers the addresses to which they send the live video of a broadcast. */
export const organizerMedia: Controller = (context) => {
  // Refuse video after the end of the broadcast. The device then checks whether the broadcast has ended.
  context.objects.grants.set('sender', (subject) => {
    const [uid, sessionId, wantedId] = subject.split(' ');
    const broadcasts = broadcastsOf(context, Number(uid), BigInt(sessionId!));
    return broadcasts.some(({ live, broadcastId }) => live && String(broadcastId) === wantedId);
  });

  function join(call: ApiRequest, wantedId?: bigint) {
    const { sessionId } = organizedSession(context, call);
    const broadcast = chosenBroadcast(context, call.uid, sessionId, wantedId);
    const grant = `sender ${call.uid} ${sessionId} ${broadcast?.broadcastId}`;
    return { access: accessTo(context, call, broadcast, grant) };
  }

  function joinSession(call: ApiRequest) {
    const { broadcastId } = read(JoinOrganizerConferenceSessionMediaRequestSchema, call);
    return reply(JoinOrganizerConferenceSessionMediaResponseSchema, join(call, broadcastId));
  }

  /**
   * Returns the addresses for the live video in a venue. The request names the session to which the broadcast belongs.
   */
  function joinVenue(call: ApiRequest) {
    const request = read(JoinOrganizerConferenceVenueMediaRequestSchema, call);
    const params = { ...call.params, session: String(request.sessionId) };
    const access = join({ ...call, params }, request.broadcastId);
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
