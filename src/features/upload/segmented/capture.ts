import type { SegmentedRecordingTarget } from './records.ts';

/** The stretch of audio that the service manages just now. */
export interface ManagedAudioSegment {
  segmentId: string;
  mediaStartMs: bigint;
  mediaEndMs: bigint;
}

export interface SegmentedRecordingOptions {
  ownerId: number;
  stream: MediaStream;
  mimeType: string;
  filename: string;
  startedAt?: Date;
  idempotencyKey?: string;
  target?: SegmentedRecordingTarget;
  /** The recording that the service manages, whose clock this one follows. */
  recording?: { id: string; segment: () => ManagedAudioSegment };
  independentSegmentDurationMs?: number;
  /** Some of the audio could not be written to this device. */
  onPersistenceError?: (failure: unknown) => void;
}

/** What is left to do with a recording that has stopped. */
export interface SegmentedRecordingFinish {
  readonly localId: string;
  setTarget(target: SegmentedRecordingTarget): Promise<void>;
  /** Closes the last part, so that all of the file can be sent. */
  sealPrimary(): Promise<void>;
  /** Settles when all of the audio lies on this device, else fails with a `SegmentedRecordingCaptureError`. */
  captureComplete(): Promise<void>;
  /** The whole file. */
  localRecording(): Promise<File>;
  /** Names the copy of the whole file that the recovery store keeps. */
  linkLocalBackup(recoveryId: string, durable: boolean): Promise<void>;
  /** Waits until the audio is in its moment, and gives the id of that. */
  complete(signal?: AbortSignal): Promise<number>;
  discard(): Promise<void>;
}

const missing = (): never => {
  throw new Error('Not there yet');
};

/** Keeps what is recorded on this device, second by second, and lets it be sent meanwhile. */
export class SegmentedRecordingCapture {
  readonly localId = '';
  start: (options?: { paused?: boolean }) => Promise<void> = missing;
  /** Takes the next second of the recorder's file. */
  appendPrimaryChunk: (blob: Blob) => void = missing;
  /** `drained` settles when the live audio up to the pause has left. */
  pause: (drained?: Promise<unknown>) => void = missing;
  resume: () => void = missing;
  setTarget: (target: SegmentedRecordingTarget) => Promise<void> = missing;
  stop: () => SegmentedRecordingFinish = missing;
  /** The session ends in the middle: the recording stays here until its user is back. */
  stopForRecovery: () => SegmentedRecordingFinish = missing;
  /** Drops the recording. */
  abort: () => void = missing;
  /** How much has been recorded, without the pauses. */
  mediaTimeMs: () => number = missing;
  /** The live transcription has ended: from now on the recording counts by itself. */
  detachFromRealtimeClock: () => void = missing;
}

export async function prepareSegmentedRecordingCapture(
  _options: SegmentedRecordingOptions,
): Promise<SegmentedRecordingCapture> {
  return missing();
}
