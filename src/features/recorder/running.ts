import type { SummaryExecutionMode } from '#records/summary/summaryExecutionMode.ts';
import type { SummaryDetailLevel } from '#records/summary/detailLevel.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import type {
  CaptureRecorder,
  DeviceCopy,
  RecordingCapture,
  RecordingSource,
} from '#features/microphone/captureShapes.ts';

/**
 * Times of the recorder, in milliseconds on the clock of `performance.now()`: that of the device may be set anew in the
 * middle, and goes on while the device sleeps and hears nothing.
 */
export interface RecordingClock {
  /** Moved on by every pause. Absent while nothing is recorded. */
  startedAtHighRes?: number;
  pausedAtHighRes?: number;
  /** What an earlier page has recorded already. */
  offsetMs: number;
  /** Of this page, in whole seconds. Stays after the stop, for the finish. */
  elapsedSeconds: number;
}

const firstValues = () => ({
  start: {
    /** Set by whoever wants the start under way to end without a word. */
    aborted: false,
    /** Ends what the start waits for. */
    controller: undefined as AbortController | undefined,
  },
  capture: {
    source: 'microphone' as RecordingSource,
    inputs: undefined as RecordingCapture | undefined,
    /** The phone records by itself; the page only follows. */
    nativeMicrophone: undefined as NativeRecorderCapture | undefined,
    /** What is recorded and transcribed. */
    stream: undefined as MediaStream | undefined,
    /** Came from outside, so its tracks are not ours to stop. */
    programStream: undefined as MediaStream | undefined,
    recorder: undefined as CaptureRecorder | undefined,
    /** The copy that this device keeps, second by second. */
    segmented: undefined as DeviceCopy | undefined,
    /** Stops everything and keeps what was recorded, for when its user signs out. */
    stopForRecovery: undefined as (() => Promise<void>) | undefined,
  },
  /** The copy that the desktop shell keeps. */
  desktop: { recordingId: undefined as string | undefined },
  clock: { offsetMs: 0, elapsedSeconds: 0 } as RecordingClock,
  control: {
    /** The last sound before a pause on its way into the live transcript; tells whether all of it was caught. */
    captureFlush: undefined as Promise<unknown> | undefined,
    /** A pause that is being agreed with the service. */
    pauseSeal: undefined as Promise<void> | undefined,
    /** The last frames on their way out after a stop. */
    stopDrain: undefined as Promise<unknown> | undefined,
    /** The next try to tell the service of a pause or its end. */
    intentRetry: undefined as ReturnType<typeof setTimeout> | undefined,
    intentRetries: 0,
  },
  options: {
    summaryDetailLevel: 'standard' as SummaryDetailLevel,
    summaryExecutionMode: 'auto' as SummaryExecutionMode,
    canTranslateTranscript: false,
  },
});

/** What the steps of the running recording share and nobody else needs to see. */
export const running = firstValues();

/** Ends the start under way, with the reason that its steps fail with; without one it ends at its next step. */
export function endStart(reason?: Error): void {
  running.start.aborted = true;
  if (reason) running.start.controller?.abort(reason);
}

export const resetRunning = (): void => void Object.assign(running, firstValues());

export function cancelIntentRetry(): void {
  clearTimeout(running.control.intentRetry);
  running.control.intentRetry = undefined;
  running.control.intentRetries = 0;
}
