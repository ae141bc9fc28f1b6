/*
 * Creates broadcasts of a session, moves them from live to ended, and connects recordings to them.
 * Each call first finds the session through `organizedSession`, which fails for anyone but its
 * organizer, and only then touches a broadcast. A broadcast comes about in two ways: `prepare`
 * starts a live one, and `attach` creates one that isn't live for a recording that was made
 * without a broadcast. Recordings are tied to broadcasts by the id of their moment, which also
 * makes repeated requests harmless.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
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
import { runIdOf } from '../collections.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { isStillRecording } from '../moments/recordingDevice.ts';
import {
  broadcastRecordingOf,
  isRecordingOf,
  putRecording,
  stretchesOf,
} from './broadcastRecording.ts';
import { withReplay } from './broadcastReplay.ts';
import { broadcastsOf, chosenBroadcast } from './broadcasts.ts';
import { presentSession, wantedPage } from './conferenceViews.ts';
import { forgetQuotesOf } from './conversations.ts';
import { endBroadcast } from './endBroadcast.ts';
import { forgetBroadcast } from './forgetBroadcast.ts';
import { addRecording } from './onAir.ts';
import { organizedSession } from './organizerAccess.ts';
import { removeSampleTalk } from './sampleBroadcast.ts';

/** Lets organizers start, resume and end the broadcasts of their sessions, and add recordings to them. */
export const organizerBroadcasts: Controller = (context) => {
  const { collections, state } = context;

  // Presents the session at the time of the call, so it must be called after a change for the
  // answer to include it.
  const shown = (owner: number, session: ConferenceSession) =>
    reply(ConferenceSessionSchema, presentSession(context, owner, session, 'organizer'));

  function createBroadcast(
    owner: number,
    { sessionId }: ConferenceSession,
    fields: Partial<ConferenceBroadcast>,
  ): ConferenceBroadcast {
    // Relies on `broadcastsOf` returning the latest broadcast first. If its number is 2, the new
    // one gets 3, and the first broadcast of a session gets 1.
    const [last] = broadcastsOf(context, owner, sessionId);
    const broadcastId = BigInt(state.nextId('conference_broadcast'));
    const sequence = (last?.sequence ?? 0) + 1;
    // The id, session and number follow the spread, so `fields` can't replace them.
    const broadcast = create(ConferenceBroadcastSchema, {
      ...fields,
      $typeName: undefined,
      broadcastId,
      sessionId,
      sequence,
    });
    return collections.broadcasts.put(owner, broadcastId, broadcast);
  }

  function list(call: ApiRequest) {
    const session = organizedSession(context, call);
    const all = broadcastsOf(context, call.uid, session.sessionId);
    const { page, pageInfo } = cursorPage(all, wantedPage(call));
    // Only the broadcasts on the requested page get their replay added.
    const broadcasts = page.map((broadcast) => withReplay(context, broadcast));
    return reply(ListOrganizerConferenceSessionBroadcastsResponseSchema, {
      broadcasts: { broadcasts, pageInfo },
    });
  }

  /** Lets another device continue a broadcast that has not ended. */
  function resumeBroadcast(owner: number, session: ConferenceSession, id: bigint) {
    const broadcast = chosenBroadcast(context, owner, session.sessionId, id)!;
    // Checked before anything is stored, so a refused request leaves the sample talk in place.
    if (broadcast.endedAt)
      throw new HttpError(400, 'CONFERENCE_BROADCAST_ENDED', 'This broadcast is over');
    removeSampleTalk(context, owner, session);
    const { broadcastId, sequence } = broadcast;
    collections.broadcasts.put(owner, broadcastId, { ...broadcast, resumable: true });
    const recording = broadcastRecordingOf(context, broadcast);
    // The broadcast may have begun with a recording from the record page. Now it must not end with that recording.
    if (recording) putRecording(context, broadcastId, { ...recording, isOnlyRecorded: false });
    return { broadcastId, sequence, resumed: true };
  }

  function startBroadcast(owner: number, session: ConferenceSession) {
    // The audience sees only one live broadcast of a session.
    if (broadcastsOf(context, owner, session.sessionId).some(({ live }) => live))
      throw new HttpError(400, 'CONFERENCE_BROADCAST_OPEN', 'The session is already live');
    removeSampleTalk(context, owner, session);
    // As long as `live` is set, `startBroadcast` refuses another broadcast for this session.
    const fields = { startedAt: timestampNow(), live: true, resumable: true };
    const { broadcastId, sequence } = createBroadcast(owner, session, fields);
    return { broadcastId, sequence };
  }

  function prepare(call: ApiRequest) {
    const { resumeBroadcastId } = read(PrepareConferenceBroadcastRequestSchema, call);
    const session = organizedSession(context, call);
    // A missing id is read as 0, which is falsy, so such a request starts a new broadcast.
    const prepared = resumeBroadcastId
      ? resumeBroadcast(call.uid, session, resumeBroadcastId)
      : startBroadcast(call.uid, session);
    return reply(PrepareConferenceBroadcastResponseSchema, prepared);
  }

  function complete(call: ApiRequest) {
    const session = organizedSession(context, call);
    const { broadcast: id } = call.params;
    const broadcast = chosenBroadcast(context, call.uid, session.sessionId, id)!;
    // An ended broadcast isn't refused here, so `endBroadcast` must accept one when a device
    // repeats its request. The replay is taken from its result, because `broadcast` was read
    // before the end.
    const ended = endBroadcast(context, call.uid, broadcast);
    const { broadcastId, replay } = withReplay(context, ended);
    return reply(CompleteConferenceBroadcastResponseSchema, { broadcastId, replay });
  }

  /** Returns the broadcast that already contains the moment, or creates a new one. */
  function broadcastWith(call: ApiRequest, momentId: bigint): ConferenceBroadcast {
    const session = organizedSession(context, call);
    const { moment } = collections.moments.get(call.uid, momentId);
    const ownBroadcast = broadcastsOf(context, call.uid, session.sessionId).find((broadcast) =>
      stretchesOf(context, broadcast).some(isRecordingOf(momentId)),
    );
    // Uses the time of the recording and not of this request, so a talk from last week that is
    // added today is dated last week.
    const startedAt = moment!.occurredAt ?? moment!.createdAt;
    // The new broadcast is neither live nor resumable, so it doesn't block `startBroadcast`.
    return ownBroadcast ?? createBroadcast(call.uid, session, { startedAt });
  }

  // Serves two callers. A device that is broadcasting names its broadcast, and the recording joins
  // it. Without a broadcast id, the recording goes to the broadcast that already has it, or to a
  // new one.
  function attach(call: ApiRequest) {
    const { momentId, broadcastId } = read(AttachSessionMomentRequestSchema, call);
    const session = organizedSession(context, call);
    // Throws if the moment belongs to another user.
    collections.moments.get(call.uid, momentId);
    const broadcast = broadcastId
      ? chosenBroadcast(context, call.uid, session.sessionId, broadcastId)!
      : broadcastWith(call, momentId);
    // Devices repeat this request after each reconnection, so the broadcast may already contain the recording.
    if (stretchesOf(context, broadcast).some(isRecordingOf(momentId)))
      return shown(call.uid, session);
    // The moment may not have a run yet, but the id of the run is known.
    const added = { uid: call.uid, runId: runIdOf(momentId), momentId: String(momentId) };
    // Without a broadcast id, the recording was not made for a broadcast. `resumeBroadcast` clears
    // this mark when a device takes the broadcast over.
    const isOnlyRecorded = !broadcastId;
    // True for a finished recording that is added while another broadcast of the session is live.
    // It is false if the recording is still running or if the request names a broadcast. A
    // broadcast that `broadcastWith` has just created doesn't count, as it isn't live.
    const isEarlier =
      isOnlyRecorded &&
      !isStillRecording(context, call.uid, momentId) &&
      broadcastsOf(context, call.uid, session.sessionId).some(({ live }) => live);
    addRecording(context, broadcast, added, { isOnlyRecorded, isEarlier });
    return shown(call.uid, session);
  }

  // Removes a whole broadcast, not a single recording of it. If there is none, nothing changes and
  // the session is returned as it is.
  function detach(call: ApiRequest) {
    const { broadcastId } = read(DetachSessionMomentRequestSchema, call);
    const session = organizedSession(context, call);
    const broadcast = chosenBroadcast(context, call.uid, session.sessionId, broadcastId);
    if (broadcast?.live)
      throw new HttpError(400, 'CONFERENCE_BROADCAST_LIVE', 'End this broadcast first');
    if (broadcast) {
      forgetBroadcast(context, call.uid, broadcast);
      // The chat may have quoted the recordings, so those messages have to go as well.
      forgetQuotesOf(context, [broadcast]);
    }
    return shown(call.uid, session);
  }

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
