import type { WebSocket } from 'ws';
import { GetRunObserverSnapshotResponseSchema } from '#schema/agent/summary/v1/recording_checkpoint_pb.ts';
import { StreamRunEventsRequestSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import {
  GetRunTranscriptRequestSchema,
  GetRunTranscriptResponseSchema,
} from '#schema/agent/summary/v1/run_transcript_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import type { Store } from '../store.ts';
import { onSocketMessage } from '../core/socketMessages.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import { transcriptOf } from '../collections.ts';
import { followRun } from './followRun.ts';
import { heardTranscript } from './heardTranscript.ts';
import { liveSummary } from './liveSummary.ts';
import { linesIn } from './runEvents.ts';

/** Everything that a run has heard until now, for who wants to follow it from here on. */
export function snapshotOf({ collections, runEvents }: Store, uid: number, runId: string) {
  const { events, last } = runEvents.of(runId);
  const lines = linesIn(events);
  return {
    checkpointId: String(last),
    run: collections.runs.get(uid, runId),
    transcriptRevision: BigInt(lines.length),
    speakerMap: collections.speakerMaps.get(uid, runId),
    liveSummary: liveSummary(lines),
    eventSequence: BigInt(last),
  };
}

/** Runs that still listen, as another device of the user follows them. */
export const liveRuns: Controller = (context) => {
  const { collections, runEvents } = context;

  const snapshot = ({ uid, params }: ApiRequest) =>
    reply(GetRunObserverSnapshotResponseSchema, {
      snapshot: snapshotOf(context, uid, params.run!),
    });

  /** The transcript as it was when a snapshot was taken, or as it is now. */
  function transcript(call: ApiRequest) {
    const wanted = read(GetRunTranscriptRequestSchema, call);
    const { recordingCheckpointId, observerCheckpointId } = wanted;
    const { runId } = collections.runs.get(call.uid, call.params.run!);
    const checkpoint = Number(recordingCheckpointId || observerCheckpointId) || undefined;
    const heard = heardTranscript(context, call.uid, runId, checkpoint);
    const live = { ...heard, revision: BigInt(heard.segments.length) };
    const filed = transcriptOf(collections, call.uid, runId);
    const current = checkpoint ? live : (filed ?? live);
    const { page, pageInfo } = cursorPage(current.segments, wanted.page, 500);
    return reply(GetRunTranscriptResponseSchema, {
      transcript: { ...current, segments: page },
      pageInfo,
      recordingCheckpointId,
      observerCheckpointId,
    });
  }

  const open = (socket: WebSocket, { uid, params }: ApiRequest) =>
    onSocketMessage(socket, StreamRunEventsRequestSchema, async ({ afterSequence }) => {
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
