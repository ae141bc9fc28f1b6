import type { RecordingCapture, RecordingSource } from '#features/microphone/captureShapes.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import type { SummaryDetailLevel } from '#models/summary/detailLevel.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import type { RecordingClock } from './clock.ts';

/** The open inputs of a take. */
export interface TakeSound {
  readonly source: RecordingSource;
  readonly inputs: RecordingCapture;
  /** The sound that is recorded and transcribed. */
  readonly stream: MediaStream;
  /** Set if the phone's own recorder captures the sound, and not the page. */
  readonly phone?: NativeRecorderCapture;
}

/** The options of a live transcription session. */
export interface SessionOptions {
  summaryDetailLevel: SummaryDetailLevel;
  canTranslateTranscript: boolean;
}

/** The part of a take that live transcription uses. */
export interface CurrentTake {
  /** Undefined before the inputs are open, and after they have been closed. */
  readonly sound?: TakeSound;
  readonly clock: RecordingClock;
  readonly options: SessionOptions;
  /** Aborted when the start is cancelled with a reason, or when the user signs out. */
  readonly signal: AbortSignal;
  mediaEndMs(): number;
  /** Assigns the copies on this device to the moment that the service has created for the recording. */
  assignMoment(momentId: number): void;
  /** Lets the copies on this device measure time by themselves, because live transcription has ended. */
  detachFromRealtimeClock(): void;
  /**
   * Cancels the start. With a reason, the step that is running fails with that error. Without a reason, the start ends
   * before its next step.
   */
  cancelStart(reason?: Error): void;
}

let current: CurrentTake | undefined;
let starts = 0;

/** Returns the take of this page, or undefined if there is none. */
export const currentTake = (): CurrentTake | undefined => current;

/** Returns how much has been recorded, in whole milliseconds and without the pauses. */
export const currentMediaEndMs = (): number => current?.mediaEndMs() ?? 0;

/**
 * Returns whether the take for which this guard was created is still the current one, and the same user is signed in.
 */
export type IsCurrent = () => boolean;

/** Makes `next` the current take, and returns its guard. The guards of the former take become invalid. */
export function setCurrentTake(next?: CurrentTake): IsCurrent {
  starts += 1;
  current = next;
  return recordingGuard();
}

/**
 * Removes a take that is being saved, so that its sound doesn't stay in memory. Its guards stay valid until the next
 * take begins.
 */
export function forgetTake(take: CurrentTake): void {
  if (current === take) current = undefined;
}

/** Returns a guard for the current take. Create the guard before an `await`, and check it afterwards. */
export function recordingGuard(): IsCurrent {
  const start = starts;
  const generation = currentSessionGeneration();
  return () => start === starts && generation === currentSessionGeneration();
}

/** Returns a number that identifies the current take. It increases when a take begins, and when the user signs out. */
export const recordingCount = (): number => starts;
