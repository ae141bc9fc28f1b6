import type { RecordingCapture, RecordingSource } from '#features/microphone/captureShapes.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import type { SummaryDetailLevel } from '#models/summary/detailLevel.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import type { RecordingClock } from './clock.ts';

/** What a recording hears. */
export interface TakeSound {
  readonly source: RecordingSource;
  readonly inputs: RecordingCapture;
  /** What is recorded and transcribed. */
  readonly stream: MediaStream;
  /** The phone records by itself; the page only follows. */
  readonly phone?: NativeRecorderCapture;
}

/** What its live session does for the user. */
export interface SessionOptions {
  summaryDetailLevel: SummaryDetailLevel;
  canTranslateTranscript: boolean;
}

/** The recording of this page, as far as its live transcription needs to know it. */
export interface CurrentTake {
  /** Absent until its inputs are open, and once they are closed. */
  readonly sound?: TakeSound;
  readonly clock: RecordingClock;
  readonly options: SessionOptions;
  /** Fires when the start is ended with a reason, or the user has gone. */
  readonly signal: AbortSignal;
  mediaEndMs(): number;
  /** The service has made the moment of the recording. */
  belongsTo(momentId: number): void;
  /** Live transcription has ended, and with it the clock that the copies on this device have followed. */
  countAlone(): void;
  /** Ends the start under way, with the reason that its steps fail with; without one it ends at its next step. */
  leaveStart(reason?: Error): void;
}

let current: CurrentTake | undefined;
let starts = 0;

/** Nothing before the first recording, and while none is made. */
export const currentTake = (): CurrentTake | undefined => current;

/** How much has been recorded, in whole milliseconds without the pauses. */
export const currentMediaEndMs = (): number => current?.mediaEndMs() ?? 0;

/** Tells whether the recording that a step belongs to is still the one of this page, for the same user. */
export type IsCurrent = () => boolean;

/** Whatever still runs for the former recording must not touch the next, if there is one. Returns the guard of that one. */
export function leaveFormerRecording(next?: CurrentTake): IsCurrent {
  starts += 1;
  current = next;
  return recordingGuard();
}

/** Its sound is on its way to its moment, and would stay in memory. It is still the last that was made. */
export function forgetTake(take: CurrentTake): void {
  if (current === take) current = undefined;
}

/** Taken when a step begins, and asked after everything that it has waited for. */
export function recordingGuard(): IsCurrent {
  const start = starts;
  const generation = currentSessionGeneration();
  return () => start === starts && generation === currentSessionGeneration();
}

/** Names the running recording among all that this page has made. */
export const recordingCount = (): number => starts;
