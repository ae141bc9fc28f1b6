/*
 * Works out what guests see while they follow a recording: its state, and the transcript and
 * summary up to now. The state comes from the stored moment first and from the snapshot of its
 * last recording second. The content is built from the events of the moment's run at each call, so
 * an answer is as current as those events.
 */
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { SharedRecordingState } from '#schema/vorlane/sharing/v1/live_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import { isAbandoned } from '../realtime/recordingState.ts';
import type { Store } from '../store.ts';
import { summaryBlocks, summaryInMarkdown } from '../summary/liveSummary.ts';
import { nameSpeakers } from '../summary/nameSpeakers.ts';
import { linesIn } from '../summary/runEvents.ts';
import type { OpenLink } from './links.ts';
import { sharedTranscript } from './sharedTranscript.ts';

/**
 * `PAUSING` already counts as paused and `STOPPING` already as processing. States left out here
 * become `WAITING` at the lookup.
 */
const states: Partial<Record<RecordingState, SharedRecordingState>> = {
  [RecordingState.ACTIVE]: SharedRecordingState.RECORDING,
  [RecordingState.PAUSING]: SharedRecordingState.PAUSED,
  [RecordingState.PAUSED]: SharedRecordingState.PAUSED,
  [RecordingState.STOPPING]: SharedRecordingState.PROCESSING,
  [RecordingState.STOPPED]: SharedRecordingState.PROCESSING,
  [RecordingState.CANCELLED]: SharedRecordingState.PROCESSING,
};

/** Returns the state of a recording that guests follow through a link. */
export function recordingStateOf({ collections }: Store, { uid, detail }: OpenLink) {
  const { id, status } = detail.moment!;
  // While a new summary is being written, guests can still read the previous one.
  if (status === MomentStatus.DONE || collections.documents.find(uid, documentIdOf(id)))
    return SharedRecordingState.COMPLETED;
  // Comes after the check for a document, so a moment that failed later still shows its earlier
  // summary.
  if (status === MomentStatus.FAILED) return SharedRecordingState.FAILED;
  // If a moment has several recordings, the last one in the list counts.
  const recording = collections.recordings.of(uid).findLast(({ momentId }) => momentId === id);
  if (!recording?.snapshot) return SharedRecordingState.WAITING;
  // Has to come before the lookup in the table, or an abandoned recording would be shown in the
  // last state it reported.
  if (isAbandoned(recording.snapshot)) return SharedRecordingState.OFFLINE;
  return states[recording.snapshot.state] ?? SharedRecordingState.WAITING;
}

/** Returns the transcript and the summary of a recording up to now. */
export function liveContentOf({ collections, runEvents }: Store, { uid, detail }: OpenLink) {
  const runId = runIdOf(detail.moment!.id);
  const lines = linesIn(runEvents.of(runId).events);
  const map = collections.speakerMaps.find(uid, runId);
  return {
    transcript: sharedTranscript(map ? nameSpeakers(lines, map) : lines),
    summary: { markdown: summaryInMarkdown(summaryBlocks(lines)) },
  };
}
