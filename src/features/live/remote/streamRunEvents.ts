import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { StreamRunEventsRequestSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { create, toBinary } from '#schema/runtime.ts';
import {
  type RecoveredEvents,
  type RunEnd,
  streamRealtimeRecordingEvents,
} from '../events/recordingEvents.ts';
import { path } from '#transport/calls/apiCall.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import {
  type LoadedSnapshot,
  loadRecordingSnapshot,
  loadRunObserverSnapshot,
} from '#models/live/runSnapshots.ts';

interface FollowedRun {
  runId: string;
  /** Absent for a recording that the service does not manage. */
  recordingId?: string;
  /** The last event that is known; 0 when the run is not known at all. */
  afterSequence: bigint;
  onSnapshot: (snapshot: LoadedSnapshot) => void;
  onEvent: (event: RunEvent) => void;
  onConnection?: (isLost: boolean) => void;
  signal: AbortSignal;
}

const ends: Partial<Record<RunStatus, RunEnd>> = {
  [RunStatus.COMPLETED]: 'completed',
  [RunStatus.FAILED]: 'failed',
  [RunStatus.CANCELLED]: 'cancelled',
};

/** Tells what happens in a run of the user until it ends, beginning with everything that has happened before. */
export async function streamRunEvents({
  runId,
  recordingId,
  afterSequence,
  onSnapshot,
  onEvent,
  onConnection,
  signal,
}: FollowedRun): Promise<RunEnd | 'exhausted'> {
  async function recover(): Promise<RecoveredEvents> {
    const snapshot = recordingId
      ? await loadRecordingSnapshot(recordingId, runId, signal)
      : await loadRunObserverSnapshot(runId, signal);
    onSnapshot(snapshot);
    return { sequence: snapshot.eventSequence, end: ends[snapshot.run.status] };
  }

  const known = afterSequence ? { sequence: afterSequence } : await recover();
  if (known.end) return known.end;
  return streamRealtimeRecordingEvents({
    openSocket: () =>
      openStream(path`/ws/summary/runs/${runId}/events`, streamSubprotocols.summaryRunEvents),
    openingFrame: (cursor) =>
      toBinary(
        StreamRunEventsRequestSchema,
        create(StreamRunEventsRequestSchema, { runId, afterSequence: cursor }),
      ),
    runId,
    onEvent,
    onConnection,
    recover,
    afterSequence: known.sequence,
    // After sleep or in another network, the old connection says nothing, and never ends.
    silenceLimit: 60_000,
    signal,
  });
}
