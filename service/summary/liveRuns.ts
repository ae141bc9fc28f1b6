/*
 * Lets a client join a run that is still being recorded. The client first gets a snapshot, which
 * carries the number of the last event, can then page through the transcript as it was at that
 * number, and opens a socket to receive the events after it. All three read the same event log of
 * the run, so the event number is what keeps them in step.
 */
import type { WebSocket } from 'ws';
import { GetRunObserverSnapshotResponseSchema } from '#schema/agent/summary/v1/recording_checkpoint_pb.ts';
import {
  type RunEvent,
  RunEventSchema,
  StreamRunEventsRequestSchema,
} from '#schema/agent/summary/v1/run_events_pb.ts';
import {
  GetRunTranscriptRequestSchema,
  GetRunTranscriptResponseSchema,
} from '#schema/agent/summary/v1/run_transcript_pb.ts';
import { momentIdOf } from '../collections.ts';
import type { Controller } from '../controller.ts';
import type { EventLog } from '../core/eventLog.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { leaving, onSocketMessage, sendSocketMessage } from '../core/socketMessages.ts';
import type { Store } from '../store.ts';
import { liveSummary } from './liveSummary.ts';
import { linesIn } from './runEvents.ts';
import { transcriptSoFar } from './transcriptSoFar.ts';

/** Sends the events of a run that come after the given number, until the run ends. */
async function followRun(
  socket: WebSocket,
  log: EventLog<RunEvent>,
  afterSequence: bigint,
): Promise<void> {
  // A client may be up to date but not ahead. If the last event is 5, then 5 is accepted and waits
  // for the sixth, while 6 closes the socket.
  if (afterSequence > log.last) {
    socket.close(1008, JSON.stringify({ code: 'OUT_OF_RANGE' }));
    return;
  }
  for await (const event of log.follow(Number(afterSequence), leaving(socket)))
    sendSocketMessage(socket, RunEventSchema, event);
  // Code 1000 is the normal closure, in contrast to 1008 above, which rejects the request.
  socket.close(1000);
}

/** Returns the current state of a run, for a client that wants to follow the run from now on. */
export function observerSnapshotOf({ collections, runEvents }: Store, uid: number, runId: string) {
  // Events and their last number are read together, so the lines below match the number that the
  // snapshot reports.
  const { events, last } = runEvents.of(runId);
  const lines = linesIn(events);
  // The checkpoint id is the event number as text. The transcript call turns it back into a
  // number, and eventSequence can be sent as afterSequence to go on without a gap.
  return {
    checkpointId: String(last),
    run: collections.runs.get(uid, runId),
    transcriptRevision: BigInt(lines.length),
    speakerMap: collections.speakerMaps.get(uid, runId),
    liveSummary: liveSummary(lines),
    eventSequence: BigInt(last),
  };
}

/** Handles requests to follow a running recording from another device of the user. */
export const liveRuns: Controller = (context) => {
  const { collections, runEvents } = context;

  const snapshot = ({ uid, params }: ApiRequest) =>
    reply(GetRunObserverSnapshotResponseSchema, {
      snapshot: observerSnapshotOf(context, uid, params.run!),
    });

  /** Returns the transcript as it was at a snapshot, or the current one. */
  function transcript(call: ApiRequest) {
    const request = read(GetRunTranscriptRequestSchema, call);
    const { recordingCheckpointId, observerCheckpointId } = request;
    const { runId } = collections.runs.get(call.uid, call.params.run!);
    // The recording checkpoint wins if both are given. "12" becomes 12, while an empty text
    // becomes 0 and then undefined, which asks for the current transcript.
    const checkpoint = Number(recordingCheckpointId || observerCheckpointId) || undefined;
    const transcript = transcriptSoFar(context, call.uid, runId, checkpoint);
    const live = { ...transcript, revision: BigInt(transcript.segments.length) };
    const filed = collections.transcripts.find(call.uid, momentIdOf(runId));
    // A filed transcript isn't tied to a checkpoint, so it is used only without one. Until a
    // transcript is filed, the live lines stand in.
    const current = checkpoint ? live : (filed ?? live);
    const { page, pageInfo } = cursorPage(current.segments, request.page, 500);
    return reply(GetRunTranscriptResponseSchema, {
      transcript: { ...current, segments: page },
      pageInfo,
      recordingCheckpointId,
      observerCheckpointId,
    });
  }

  const open = (socket: WebSocket, { uid, params }: ApiRequest) =>
    onSocketMessage(socket, StreamRunEventsRequestSchema, async ({ afterSequence }) => {
      // The event log is asked for by run id alone, so the run is looked up under the user's id
      // first.
      const { runId } = collections.runs.get(uid, params.run!);
      await followRun(socket, runEvents.of(runId), afterSequence);
    });

  return {
    calls: [
      ['GET', '/summary/runs/{run}/observer-snapshot', 'user', snapshot],
      ['GET', '/summary/runs/{run}/transcript', 'user', transcript],
    ],
    streams: [['/ws/summary/runs/{run}/events', 'vorlane.v1.summary-run-events', 'user', open]],
  };
};
