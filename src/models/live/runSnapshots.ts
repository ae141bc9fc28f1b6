/*
 * Loads the state of a run together with the transcript that belongs to exactly that state. Both
 * loaders fetch a snapshot, through the recording or through the run, and hand it to `complete`,
 * which checks it and then loads the transcript of the checkpoint it names. All of this happens
 * within one attempt, so a mismatch found at any step leads to a fresh snapshot rather than to a
 * second request for the old transcript.
 */
import { retry } from '#base/retry.ts';
import {
  GetRunObserverSnapshotResponseSchema,
  type RecordingClientSnapshot,
  type RunObserverSnapshot,
} from '#schema/agent/summary/v1/recording_checkpoint_pb.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { GetRealtimeRecordingSnapshotResponseSchema } from '#schema/vorlane/recording/v1/snapshot_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { type Checkpoint, loadCheckpointTranscript } from './checkpointTranscript.ts';

type Snapshot = RecordingClientSnapshot | RunObserverSnapshot;

/** The state, transcript and summary of a run, up to the event `eventSequence`. */
export interface LoadedSnapshot {
  run: Run;
  speakerMap: RunSpeakerMap;
  recordingState?: RealtimeRecordingSnapshot;
  liveSummary: Snapshot['liveSummary'];
  nativeLiveSummaryProgress: Snapshot['nativeLiveSummaryProgress'];
  /**
   * Zero or more, since `complete` rejects a negative number.
   */
  eventSequence: bigint;
  segments: TranscriptSegment[];
}

/**
 * A full text is complete by its kind, but blocks only if they are flagged as full. Anything else
 * builds on an earlier summary, which a newly loaded snapshot doesn't have.
 */
const isFull = ({ change }: NonNullable<Snapshot['liveSummary']>): boolean =>
  change.case === 'fullMarkdown' || (change.case === 'blocks' && change.value.full);

/** Adds the transcript to a snapshot. Throws if the parts of the snapshot don't belong together. */
async function complete(
  name: string,
  snapshot: Snapshot | undefined,
  { runId, kind }: Pick<Checkpoint, 'runId' | 'kind'>,
  signal: AbortSignal,
): Promise<LoadedSnapshot> {
  // The default of -1n lets a missing sequence fail the check below, whereas 0n passes.
  const { checkpointId, run, speakerMap, liveSummary, eventSequence = -1n } = snapshot ?? {};
  if (!snapshot || !checkpointId || run?.runId !== runId || !speakerMap || eventSequence < 0n)
    throw new Error(`Inconsistent ${name}`);
  // A snapshot without any live summary is accepted.
  if (liveSummary && !isFull(liveSummary)) throw new Error(`Incremental ${name}`);
  // Both revisions come from this snapshot, so every transcript page must match the state and the
  // speaker map returned with it.
  const checkpoint = {
    runId,
    kind,
    id: checkpointId,
    transcriptRevision: snapshot.transcriptRevision,
    speakerMapRevision: speakerMap.revision,
  };
  const segments = await loadCheckpointTranscript(checkpoint, signal);
  const { nativeLiveSummaryProgress } = snapshot;
  return { run, speakerMap, liveSummary, nativeLiveSummaryProgress, eventSequence, segments };
}

/**
 * Makes up to three attempts. The run can change between loading the snapshot and its transcript, so each attempt loads
 * both again.
 */
const inThreeTries = <Result>(load: () => Promise<Result>, signal: AbortSignal): Promise<Result> =>
  retry(load, (_, attempt) => (attempt < 2 ? 250 * (attempt + 1) : undefined), signal);

export const loadRecordingSnapshot = (recordingId: string, runId: string, signal: AbortSignal) =>
  inThreeTries(async () => {
    const { snapshot } = await apiCall('GET', path`/realtime/recordings/${recordingId}/snapshot`, {
      reply: GetRealtimeRecordingSnapshotResponseSchema,
      signal,
    });
    const recordingState = snapshot?.recordingState;
    // This also throws if the snapshot, its state or the recording is missing, because undefined
    // differs from the id.
    if (recordingState?.recording?.recordingId !== recordingId)
      throw new Error('Inconsistent recording snapshot');
    // The kind must suit the endpoint: readPage sends the checkpoint id under this name and looks
    // for it in the matching field of the reply.
    const source = { runId, kind: 'recording_checkpoint_id' } as const;
    // `complete` doesn't return the recording state, so it is added here.
    return { ...(await complete('recording snapshot', snapshot, source, signal)), recordingState };
  }, signal);

/** Loads the snapshot of a run whose recording is not managed by the service. */
export const loadRunObserverSnapshot = (runId: string, signal: AbortSignal) =>
  inThreeTries(async () => {
    const { snapshot } = await apiCall('GET', path`/summary/runs/${runId}/observer-snapshot`, {
      reply: GetRunObserverSnapshotResponseSchema,
      signal,
    });
    const source = { runId, kind: 'observer_checkpoint_id' } as const;
    const loaded = await complete('run observer snapshot', snapshot, source, signal);
    // Here the state comes from the run, and it may be undefined.
    return { ...loaded, recordingState: loaded.run.recordingState };
  }, signal);
