import {
  type LoadedSnapshot,
  loadRecordingSnapshot,
  loadRunObserverSnapshot,
} from '#models/live/runSnapshots.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { StreamRunEventsRequestSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { create, toBinary } from '#schema/runtime.ts';
import { path } from '#transport/calls/apiCall.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import {
  type RecoveredEvents,
  type RunEnd,
  streamRealtimeRecordingEvents,
} from '../events/recordingEvents.ts';

interface FollowedRun {
  runId: string;
  /** Undefined if the service doesn't manage the recording. */
  recordingId?: string;
  /** The sequence number of the last known event, or 0 to begin with a snapshot. */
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

/**
 * Follows a run of the user until it ends. If `afterSequence` is 0, a snapshot of everything so far is loaded first.
 */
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

  const start = afterSequence ? { sequence: afterSequence } : await recover();
  if (start.end) return start.end;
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
    afterSequence: start.sequence,
    // After sleep or a change of network, the old connection may stay open but deliver no events.
    silenceLimitMs: 60_000,
    signal,
  });
}
