/*
 * Serves the HTTP calls and the websocket through which a user's devices record. The controller
 * creates a single `Recordings` object that its handlers and sockets share, so a control sent over
 * HTTP acts on the same object that receives the audio. Handlers parse the request, pass it on
 * with the caller's `uid` and wrap the result in a response message, while the listing and the
 * lookups read the stored collections directly. On a websocket, START has to come before audio or
 * a stop.
 */
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import type { WebSocket } from 'ws';
import { ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { ListActiveRecordingSessionsResponseSchema } from '#schema/vorlane/recording/v1/active_sessions_pb.ts';
import { RealtimeRecordingCapabilitiesSchema } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import {
  AttachRealtimeRecordingRequestSchema,
  AttachRealtimeRecordingResponseSchema,
  ControlRealtimeRecordingRequestSchema,
  ControlRealtimeRecordingResponseSchema,
  GetRealtimeRecordingRequestSchema,
  type GetRealtimeRecordingResponse,
  GetRealtimeRecordingResponseSchema,
  HeartbeatRealtimeRecordingRequestSchema,
  HeartbeatRealtimeRecordingResponseSchema,
  PrepareRealtimeRecordingAsrModelResponseSchema,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import { GetRealtimeRecordingSnapshotResponseSchema } from '#schema/vorlane/recording/v1/snapshot_pb.ts';
import {
  type RealtimeTranscribeClientMessage as Message,
  RealtimeTranscribeClientMessageSchema,
  RealtimeTranscribeServerMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { endForgottenBroadcasts } from '../conferences/endBroadcast.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply, required } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { onSocketMessage, sendSocketMessage } from '../core/socketMessages.ts';
import { observerSnapshotOf } from '../summary/liveRuns.ts';
import { Recordings } from './recordings.ts';
import { hasEnded, isAbandoned } from './recordingState.ts';

/**
 * Receives the messages of a device that records. If a message is refused, sends the reason before closing the
 * websocket.
 */
function openRecorderSocket(socket: WebSocket, recordings: Recordings, uid: number) {
  // Session of the latest START that succeeded on this socket. Each socket has its own value, so a
  // device that reconnects must send START again before its audio is accepted.
  let begun = '';

  // START is checked first because it sets the session that the other messages are compared with.
  // Once the session matches, whatever is neither START nor AUDIO counts as an incomplete stop.
  function take(message: Message) {
    if (message.type === TranscribeMessageType.START) {
      recordings.connect(uid, message, socket);
      // Set only after `connect` returns, so a START that throws leaves the earlier session in
      // force. A second START replaces the first: after START a and START b, audio for a gets the
      // 409 below.
      begun = message.sessionId;
    } else if (message.sessionId !== begun) {
      throw new HttpError(
        409,
        'RECORDING_NOT_STARTED',
        'The recording was not started on this websocket',
      );
    } else if (message.type === TranscribeMessageType.AUDIO) recordings.receive(uid, message);
    else recordings.stopIncomplete(uid, message);
  }

  onSocketMessage(socket, RealtimeTranscribeClientMessageSchema, (message) => {
    try {
      take(message);
    } catch (failure) {
      // Other failures have no body made for the device, so they are passed on without an error
      // event.
      if (failure instanceof HttpError) {
        const error = fromJson(ErrorDetailSchema, failure.body(''));
        // If audio was damaged or missing, the device can send it again over its next connection.
        const retry = { retryable: message.type === TranscribeMessageType.AUDIO };
        // The spread also copies the type name of the error detail. Clearing it makes the value
        // plain fields instead of a finished message of that type.
        const event = { case: 'error' as const, value: { ...error, $typeName: undefined, retry } };
        sendSocketMessage(socket, RealtimeTranscribeServerMessageSchema, { event });
      }
      // Thrown again even after the event was sent, so that `onSocketMessage` still sees the
      // message as failed.
      throw failure;
    }
  });
}

const reservationMs = 10 * 60_000;
const hourMs = 60 * 60_000;

/**
 * A recording that is still PAUSING counts as running here and sorts with the active ones.
 */
const isPaused = ({ snapshot }: GetRealtimeRecordingResponse) =>
  snapshot!.state === RecordingState.PAUSED;

/** Lets devices record: receives their sound, and starts, pauses and ends their recordings. */
export const realtime: Controller = (context) => {
  const { collections } = context;
  const recordings = new Recordings(context);
  // Both steps share one `try`: if the first throws, the broadcasts wait for the next round.
  // Without the `catch`, a throw would stop the controller from being created or, from the timer,
  // surface as an uncaught exception.
  function endForgotten() {
    try {
      recordings.endForgotten();
      endForgottenBroadcasts(context);
    } catch (failure) {
      console.error(failure);
    }
  }
  // The interval first fires after an hour, so this call covers what was forgotten before the
  // start.
  endForgotten();
  // `unref` lets the process exit although the timer is still pending.
  setInterval(endForgotten, hourMs).unref();

  const capabilities = () =>
    reply(RealtimeRecordingCapabilitiesSchema, {
      protocolVersion: 1,
      silencePauseSupported: true,
      durableRecoverySupported: true,
      multilingualSpeakerSupported: true,
      captureRolloverSupported: true,
      liveTranscriptionOnlySupported: true,
    });

  const prepareModel = () =>
    reply(PrepareRealtimeRecordingAsrModelResponseSchema, {
      modelName: 'sample-sentences',
      displayName: 'Sample sentences',
      defaultModel: true,
      expiresAt: timestampFromMs(Date.now() + reservationMs),
    });

  /**
   * Returns the recordings that are running or paused, with their moments. Running recordings come first, then the
   * newest.
   */
  function list({ uid }: ApiRequest) {
    // `toSorted` is stable, so the reversed order survives within each group. Stored as A paused,
    // B running, C running, D paused, the result is C, B, D, A.
    const newest = collections.recordings
      .of(uid)
      .reverse()
      .toSorted((one, other) => Number(isPaused(one)) - Number(isPaused(other)));
    // An empty array drops the recording from the result. A paused recording stays listed however
    // old its last heartbeat is, because `isAbandoned` exempts that state.
    const sessions = newest.flatMap(({ snapshot, momentId, runId }) => {
      const moment = collections.moments.find(uid, momentId!)?.moment;
      const summaryRun = collections.runs.find(uid, runId);
      const isOver = hasEnded(snapshot!) || isAbandoned(snapshot!);
      return isOver ? [] : [{ moment, summaryRun, recordingState: snapshot }];
    });
    return reply(ListActiveRecordingSessionsResponseSchema, { sessions });
  }

  function get(call: ApiRequest) {
    const { operationId, phase } = read(GetRealtimeRecordingRequestSchema, call);
    const recording = collections.recordings.get(call.uid, call.params.id!);
    // The receipt is looked up for the operation and phase the caller names, and it replaces any
    // `operation` that the stored recording brings along in the spread below.
    const operation = recordings.receiptFor(call.uid, recording.snapshot!, operationId, phase);
    return reply(GetRealtimeRecordingResponseSchema, { ...recording, operation });
  }

  async function control(call: ApiRequest) {
    const request = read(ControlRealtimeRecordingRequestSchema, call);
    const control = required(request.control, 'control');
    const outcome = await recordings.control(call.uid, request.captureToken, control);
    return reply(ControlRealtimeRecordingResponseSchema, outcome);
  }

  function attach(call: ApiRequest) {
    const request = read(AttachRealtimeRecordingRequestSchema, call);
    const snapshot = recordings.attach(call.uid, request);
    // The generation comes from the returned snapshot, not from the request, because `takenOver`
    // raises it, for example from 1 to 2. Requests with an older generation then conflict, and
    // `isNewAudio` rejects such audio.
    const captureGrant = { recording: request.recording, generation: snapshot.generation };
    return reply(AttachRealtimeRecordingResponseSchema, { captureGrant, snapshot });
  }

  function heartbeat(call: ApiRequest) {
    const request = read(HeartbeatRealtimeRecordingRequestSchema, call);
    const presence = recordings.notePresence(call.uid, request);
    return reply(HeartbeatRealtimeRecordingResponseSchema, { presence });
  }

  function snapshot({ uid, params }: ApiRequest) {
    // The stored state is written after the spread of the live data, so it wins over a field of
    // the same name there.
    const { snapshot: recordingState, runId } = collections.recordings.get(uid, params.id!);
    const live = observerSnapshotOf(context, uid, runId);
    return reply(GetRealtimeRecordingSnapshotResponseSchema, {
      snapshot: { ...live, recordingState },
    });
  }

  return {
    calls: [
      ['GET', '/realtime/recording-sessions', 'user', list],
      ['GET', '/realtime/recordings:capabilities', 'user', capabilities],
      ['POST', '/realtime/recordings:prepare-asr-model', 'user', prepareModel],
      ['POST', '/realtime/recordings:control', 'user', control],
      ['POST', '/realtime/recordings:attach', 'user', attach],
      ['POST', '/realtime/recordings:heartbeat', 'user', heartbeat],
      ['GET', '/realtime/recordings/{id}', 'user', get],
      ['GET', '/realtime/recordings/{id}/snapshot', 'user', snapshot],
    ],
    streams: [
      [
        '/ws/realtime/transcribe',
        'vorlane.v1.realtime-transcribe',
        'user',
        (socket, { uid }) => openRecorderSocket(socket, recordings, uid),
      ],
    ],
  };
};
