/*
 * Serves the calls with which organizers start, resume, end and list the broadcasts of a session,
 * and with which they tie a recorded moment to a broadcast or drop one. The handlers first settle
 * who owns the conference and which session is meant, then read and write broadcasts under that
 * owner, while moments are looked up under the caller's own id. A broadcast comes into being on
 * two ways: live through prepare, or around an existing recording through attach. Both go through
 * the same helper, which numbers the broadcasts of a session in one sequence.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  type ConferenceBroadcast,
  ConferenceBroadcastSchema,
} from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  CompleteConferenceBroadcastResponseSchema,
  ListOrganizerConferenceSessionBroadcastsResponseSchema,
  PrepareConferenceBroadcastRequestSchema,
  PrepareConferenceBroadcastResponseSchema,
} from '#schema/vorlane/conference/v1/organizer_broadcast_pb.ts';
import {
  AttachSessionMomentRequestSchema,
  DetachSessionMomentRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_session_pb.ts';
import {
  type ConferenceSession,
  ConferenceSessionSchema,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import { create } from '#schema/runtime.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Refusal } from '../ground/refusal.ts';
import {
  broadcastsOf,
  chosenBroadcast,
  forgetBroadcast,
  presentBroadcast,
  putRecording,
  recordingOf,
} from './broadcasts.ts';
import { endPicture } from './liveMedia.ts';
import { organizedSession } from './organized.ts';
import { presentSession, wantedPage } from './programme.ts';
import { leaveStage } from './stage.ts';

/** By then every sender has heard that the broadcast is over. */
const lastPictureMs = 30_000;

/** What organizers broadcast of their sessions. */
export const ownBroadcasts: Family = (ground) => {
  const { shelves, state } = ground;

  // Calls that change what a session shows answer with the whole session, presented anew after the
  // change, so the reply already reflects it.
  const shown = (owner: number, session: ConferenceSession) =>
    reply(ConferenceSessionSchema, presentSession(ground, owner, session));

  // Stores a new broadcast of the session. The id, the session and the sequence stand after the
  // given fields and so win over them; callers decide only things such as the start and whether it
  // is live.
  function open(
    owner: number,
    { sessionId }: ConferenceSession,
    about: Partial<ConferenceBroadcast>,
  ): ConferenceBroadcast {
    // Relies on the newest broadcast coming first in the list. If that one has sequence 2, the new
    // one gets 3; a session without broadcasts starts at 1.
    const [last] = broadcastsOf(ground, owner, sessionId);
    const broadcastId = BigInt(state.nextId('conference_broadcast'));
    const sequence = (last?.sequence ?? 0) + 1;
    const broadcast = create(ConferenceBroadcastSchema, {
      ...about,
      $typeName: undefined,
      broadcastId,
      sessionId,
      sequence,
    });
    return shelves.broadcasts.put(owner, broadcastId, broadcast);
  }

  function list(asked: Asked) {
    const { owner, session } = organizedSession(ground, asked);
    const all = broadcastsOf(ground, owner, session.sessionId);
    const { page, pageInfo } = cursorPage(all, wantedPage(asked));
    // Presents the rows of the wanted page alone, after the page has been cut from the full list.
    const broadcasts = page.map((broadcast) => presentBroadcast(ground, broadcast));
    return reply(ListOrganizerConferenceSessionBroadcastsResponseSchema, {
      broadcasts: { broadcasts, pageInfo },
    });
  }

  // Starts a new live broadcast, or lets another device go on with one that has not ended. A
  // resumed broadcast keeps its id and sequence, so the audience stays where it is.
  function prepare(asked: Asked) {
    const { resumeBroadcastId } = read(PrepareConferenceBroadcastRequestSchema, asked);
    const { owner, session } = organizedSession(ground, asked);
    if (resumeBroadcastId) {
      const resumed = chosenBroadcast(ground, owner, session.sessionId, resumeBroadcastId)!;
      // Ending is final: a broadcast with an end time cannot be resumed, and the organizer has to
      // prepare a new one.
      if (resumed.endedAt)
        throw new Refusal(400, 'CONFERENCE_BROADCAST_ENDED', 'This broadcast is over');
      // The stage is left after the refusals above, so a refused call changes nothing for whoever
      // is broadcasting.
      leaveStage(ground, owner, session);
      const { broadcastId, sequence } = resumed;
      shelves.broadcasts.put(owner, broadcastId, { ...resumed, resumable: true });
      return reply(PrepareConferenceBroadcastResponseSchema, {
        broadcastId,
        sequence,
        resumed: true,
      });
    }
    // Two recordings at once would take the audience from each other.
    if (broadcastsOf(ground, owner, session.sessionId).some(({ live }) => live))
      throw new Refusal(400, 'CONFERENCE_BROADCAST_OPEN', 'This session is broadcast already');
    leaveStage(ground, owner, session);
    const about = { startedAt: timestampNow(), live: true, resumable: true };
    const { broadcastId, sequence } = open(owner, session, about);
    return reply(PrepareConferenceBroadcastResponseSchema, { broadcastId, sequence });
  }

  // Ends a broadcast and returns its replay. The call may be repeated: a broadcast that has an end
  // keeps that first end time, because a later one would stretch what counts as part of the
  // broadcast.
  function complete(asked: Asked) {
    const { owner, session } = organizedSession(ground, asked);
    const { broadcast: id } = asked.params;
    const broadcast = chosenBroadcast(ground, owner, session.sessionId, id)!;
    const ended = broadcast.endedAt
      ? broadcast
      : { ...broadcast, live: false, resumable: false, endedAt: timestampNow() };
    // The end is stored before the picture is stopped. If storing throws, the picture goes on and
    // the broadcast stays open, so the organizer can end it again.
    shelves.broadcasts.put(owner, broadcast.broadcastId, ended);
    endPicture(ground, broadcast);
    // Ends the picture a second time after the grace period, for senders that were still sending
    // at the first attempt. By then the service may have closed its state, in which case nothing
    // is done.
    const endLate = () => state.isClosed || endPicture(ground, broadcast);
    // Unreferenced, so that this timer alone does not keep the process running for another 30
    // seconds.
    setTimeout(endLate, lastPictureMs).unref();
    const { broadcastId, replay } = presentBroadcast(ground, ended);
    return reply(CompleteConferenceBroadcastResponseSchema, { broadcastId, replay });
  }

  /** The broadcast that shows the moment already, or a new one for it. */
  function broadcastFor(asked: Asked, momentId: bigint) {
    const { owner, session } = organizedSession(ground, asked);
    const { moment } = shelves.moments.get(asked.uid, momentId);
    // The recording must belong to the caller and to this moment. Finding it again keeps a
    // repeated attach from opening a second broadcast for the same recording, and its earlier
    // isOnlyRecorded is carried over unchanged.
    const shownBy = broadcastsOf(ground, owner, session.sessionId).find((broadcast) => {
      const recording = recordingOf(ground, broadcast);
      return recording?.uid === asked.uid && recording.momentId === String(momentId);
    });
    if (shownBy)
      return { broadcast: shownBy, isOnlyRecorded: recordingOf(ground, shownBy)!.isOnlyRecorded };
    // A recording made earlier begins when it took place, or when the moment was created if that
    // is not known. The new broadcast is given neither live nor resumable.
    const startedAt = moment!.occurredAt ?? moment!.createdAt;
    return { broadcast: open(owner, session, { startedAt }), isOnlyRecorded: true };
  }

  // Ties a moment of the caller to a broadcast. With a broadcast id the recording belongs to that
  // broadcast; without one, broadcastFor finds or opens a fitting one.
  function attach(asked: Asked) {
    const { momentId, broadcastId } = read(AttachSessionMomentRequestSchema, asked);
    const { owner, session } = organizedSession(ground, asked);
    const { moment } = shelves.moments.get(asked.uid, momentId);
    const { broadcast, isOnlyRecorded } = broadcastId
      ? {
          broadcast: chosenBroadcast(ground, owner, session.sessionId, broadcastId)!,
          isOnlyRecorded: false,
        }
      : broadcastFor(asked, momentId);
    // The order of the spreads matters. Empty bindings and replay serve a broadcast without a
    // recording, what is stored already replaces them, and the fields of the new moment come last.
    // A second device thus takes over the broadcast without erasing what the first one left.
    putRecording(ground, broadcast.broadcastId, {
      bindings: [],
      replay: {},
      ...recordingOf(ground, broadcast),
      uid: asked.uid,
      runId: moment!.summaryRunId,
      momentId: String(momentId),
      isOnlyRecorded,
    });
    return shown(owner, session);
  }

  // Removes a broadcast from the session. A live one must be ended first, and if none is found the
  // session is returned as it is.
  function detach(asked: Asked) {
    const { broadcastId } = read(DetachSessionMomentRequestSchema, asked);
    const { owner, session } = organizedSession(ground, asked);
    const broadcast = chosenBroadcast(ground, owner, session.sessionId, broadcastId);
    if (broadcast?.live)
      throw new Refusal(400, 'CONFERENCE_BROADCAST_LIVE', 'End this broadcast first');
    if (broadcast) forgetBroadcast(ground, owner, broadcast);
    return shown(owner, session);
  }

  // This path prefix is hidden inside the handlers, where `session` means the session they have
  // looked up.
  const session = '/organizer/conferences/{conference}/sessions/{session}';
  return {
    calls: [
      ['GET', `${session}/broadcasts`, 'user', list],
      ['POST', `${session}/broadcasts:prepare`, 'user', prepare],
      ['POST', `${session}/broadcasts/{broadcast}:complete`, 'user', complete],
      ['POST', `${session}:attach-moment`, 'user', attach],
      ['POST', `${session}:detach-moment`, 'user', detach],
    ],
  };
};
