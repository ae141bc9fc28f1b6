import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { type ConferenceLiveState, EMPTY_CONFERENCE_LIVE_STATE } from '../events/liveState.ts';
import type { RunEnd } from '../events/recordingEvents.ts';

/** A recording of another device that the user follows here. */
export interface ObservedRecording {
  session?: ActiveRecordingSession;
  /** The id of the session's run. Empty if no recording is followed. */
  runId: string;
  live: ConferenceLiveState;
  recording?: ActiveRecordingSession['recording'];
  /** Set when the live events of the recording no longer arrive. */
  failed: boolean;
  /** The sequence number of the last event, or 0 before the first one. A new attempt continues after this event. */
  sequence: bigint;
  /** How the run has ended. Undefined while it is still running. */
  end?: RunEnd;
  /** Set when the recording was deleted, or cancelled before anything was said. */
  deleted: boolean;
  /** The finished run and its moment. */
  completed?: { run: SummaryRun; detail: MomentDetail };
}

export const nothingObserved = (): ObservedRecording => ({
  session: undefined,
  runId: '',
  live: EMPTY_CONFERENCE_LIVE_STATE,
  recording: undefined,
  failed: false,
  sequence: 0n,
  end: undefined,
  deleted: false,
  completed: undefined,
});

/** Whether the recording has stopped, but its summary isn't finished. */
export const isEnding = ({ end, recording }: ObservedRecording): boolean =>
  end !== undefined || recording?.state === 'stopping' || recording?.state === 'stopped';
