import type { WebSocket } from 'ws';
import { GetRunObserverSnapshotResponseSchema } from '#schema/agent/summary/v1/recording_checkpoint_pb.ts';
import { StreamRunEventsRequestSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import {
  GetRunTranscriptRequestSchema,
  GetRunTranscriptResponseSchema,
} from '#schema/agent/summary/v1/run_transcript_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import type { Store } from '../store.ts';
import { hear } from '../ground/frames.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { transcriptOf } from '../shelves.ts';
import { followRun } from './followRun.ts';
import { heardTranscript } from './heardTranscript.ts';
import { liveSummary } from './liveSummary.ts';
import { linesIn } from './runEvents.ts';

/** Everything that a run has heard until now, for who wants to follow it from here on. */
export function snapshotOf({ shelves, runEvents }: Store, uid: number, runId: string) {
  const { events } = runEvents.of(runId);
  const lines = linesIn(events);
  return {
    checkpointId: String(events.length),
    run: shelves.runs.get(uid, runId),
    transcriptRevision: BigInt(lines.length),
    speakerMap: shelves.speakerMaps.get(uid, runId),
    liveSummary: liveSummary(lines),
    eventSequence: BigInt(events.length),
  };
}

/** Runs that still listen, as another device of the user follows them. */
export const liveRuns: Family = (ground) => {
  const { shelves, runEvents } = ground;

  const snapshot = ({ uid, params }: Asked) =>
    reply(GetRunObserverSnapshotResponseSchema, {
      snapshot: snapshotOf(ground, uid, params.run!),
    });

  /** The transcript as it was when a snapshot was taken, or as it is now. */
  function transcript(asked: Asked) {
    const wanted = read(GetRunTranscriptRequestSchema, asked);
    const { recordingCheckpointId, observerCheckpointId } = wanted;
    const { runId } = shelves.runs.get(asked.uid, asked.params.run!);
    const checkpoint = Number(recordingCheckpointId || observerCheckpointId) || undefined;
    const heard = heardTranscript(ground, asked.uid, runId, checkpoint);
    const live = { ...heard, revision: BigInt(heard.segments.length) };
    const filed = transcriptOf(shelves, asked.uid, runId);
    const current = checkpoint ? live : (filed ?? live);
    const { page, pageInfo } = cursorPage(current.segments, wanted.page, 500);
    return reply(GetRunTranscriptResponseSchema, {
      transcript: { ...current, segments: page },
      pageInfo,
      recordingCheckpointId,
      observerCheckpointId,
    });
  }

  const open = (socket: WebSocket, { uid, params }: Asked) =>
    hear(socket, StreamRunEventsRequestSchema, async ({ afterSequence }) => {
      const { runId } = shelves.runs.get(uid, params.run!);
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
