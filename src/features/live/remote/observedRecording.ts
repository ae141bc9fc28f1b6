import type { RunEnd } from '../events/recordingEvents.ts';
import { type ConferenceLiveState, EMPTY_CONFERENCE_LIVE_STATE } from '../events/liveState.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import type { SummaryRun } from '#models/summary/run.ts';

/** A recording of another device, as it is watched here. */
export interface ObservedRecording {
  session?: ActiveRecordingSession;
  /** Of the session; empty while nothing is observed. */
  runId: string;
  live: ConferenceLiveState;
  recording?: ActiveRecordingSession['recording'];
  /** The recording was lost sight of. */
  failed: boolean;
  /** The recording has ended, and its summary is awaited. */
  finishing: boolean;
  /** The recording was deleted, or cancelled before anything was said. */
  deleted: boolean;
  /** How it ended. */
  completed?: { run: SummaryRun; detail: MomentDetail };
}

export const nothingObserved = (): ObservedRecording => ({
  session: undefined,
  runId: '',
  live: EMPTY_CONFERENCE_LIVE_STATE,
  recording: undefined,
  failed: false,
  finishing: false,
  deleted: false,
  completed: undefined,
});

/** How far a run is known, so that a new attempt goes on from there. */
export interface KnownEvents {
  /** Of the last event; 0 when the run is not known at all. */
  sequence: bigint;
  /** How the run ended, once its events have told. */
  end?: RunEnd;
}
