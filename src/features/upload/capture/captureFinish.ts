import { thrownMessage } from '#base/thrownMessage.ts';
import { activateRecordingUploadRecoveries } from '../recovery/unsentRecordings.ts';
import { assembleCapturedRecordingFile } from '../copies/assemble.ts';
import { showProgress } from '../copies/copyCache.ts';
import { SegmentedRecordingCaptureError } from '../copies/failures.ts';
import { recordings } from '../copies/copyStore.ts';
import { keepFile, type KeptFile, type WholeFile } from '../copies/keepFile.ts';
import { currentPeriod, retainedCaptures } from '../copies/period.ts';
import { unlessSilent } from '../copies/piecesDatabase.ts';
import type { Copy, RecordingTarget } from '../copies/copy.ts';
import { inParts } from '../copies/uploadStrategy.ts';
import { type Delivery, untilDelivered } from '../sending/deliver.ts';
import type { CaptureClaim } from '../copies/captureClaim.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import type { CaptureClock } from './captureClock.ts';
import type { PrimaryCopy } from './primaryCopy.ts';
import type { SegmentEncoders } from './segmentEncoders.ts';

/** What the recording was made with, as far as its end needs it. */
export interface StoppedCapture {
  readonly copy: Copy;
  readonly clock: CaptureClock;
  readonly segments: SegmentEncoders;
  readonly primary: PrimaryCopy;
  readonly claim: CaptureClaim;
  readonly target?: RecordingTarget;
  setTarget(target: RecordingTarget): Promise<void>;
  requestSync(): void;
}

/** Whoever finishes the recording can go on with what the memory holds. */
async function orCaptureError<Result>(step: Promise<Result>): Promise<Result> {
  try {
    return await step;
  } catch (failure) {
    if (failure instanceof SegmentedRecordingCaptureError) throw failure;
    throw new SegmentedRecordingCaptureError(thrownMessage(failure), { cause: failure });
  }
}

/** What is left to do with a recording that has stopped. */
export class SegmentedRecordingFinish {
  readonly localId: string;
  /** The session has ended in the middle: nobody will say more about where the recording belongs. */
  isForRecovery = false;
  readonly #endTime: number;
  readonly #stopped: Promise<void>;
  #sealed?: Promise<void>;
  #completed?: Promise<void>;
  /** All of the audio is on the disk. */
  #isSafe = false;
  /** Fires when this page no longer waits for the upload. */
  readonly #left = new AbortController();

  constructor(private readonly capture: StoppedCapture) {
    this.localId = capture.copy.localId;
    this.#endTime = capture.clock.now();
    this.#stopped = this.#sealSegments(capture.segments.finish());
    this.#stopped.catch(() => {});
    const { signal } = this.#left;
    currentPeriod().end.signal.addEventListener('abort', () => void this.leave(), { signal });
  }

  get isSealing(): boolean {
    return this.#sealed !== undefined;
  }

  get #durationMs(): number {
    const { clock, segments } = this.capture;
    return Math.max(1, Math.round(Math.max(this.#endTime, segments.endTime) - clock.startedAt));
  }

  #update = (change: (copy: Copy) => Partial<Copy> | undefined) =>
    recordings.change(this.localId, change);

  async #sealSegments(stored: Promise<void>): Promise<void> {
    stored.catch(() => {});
    await this.#update(({ phase }) => (phase === 'CAPTURING' ? { phase: 'STOPPING' } : undefined));
    try {
      await stored;
    } catch (failure) {
      // The parts may hold all of it.
      await this.#update(({ multipartSealed }) =>
        multipartSealed ? undefined : { phase: 'FAILED', error: uploadFailureMessage(failure) },
      );
      throw failure;
    }
    await this.#update(({ phase, durationMs, expectedSegmentCount }) =>
      ['FINALIZING', 'COMPLETED', 'FAILED'].includes(phase)
        ? undefined
        : {
            phase: 'SEALED',
            durationMs: Math.max(durationMs, this.#durationMs),
            expectedSegmentCount: Math.max(expectedSegmentCount, this.capture.segments.count),
          },
    );
  }

  /** Closes the last part, so that all of the file can be sent. */
  sealPrimary = (): Promise<void> => (this.#sealed ??= this.#sealPrimary());

  async #sealPrimary(): Promise<void> {
    const { primary, requestSync } = this.capture;
    const isInParts = await primary.seal();
    const capturedSizeBytes = primary.sizeBytes;
    await this.#update(({ uploadMode, phase, durationMs }) =>
      uploadMode === 'MULTIPART' && isInParts
        ? {
            capturedSizeBytes,
            ...inParts(primary.partCount, primary.partsSizeBytes),
            durationMs: Math.max(durationMs, this.#durationMs),
            phase: phase === 'FINALIZING' || phase === 'COMPLETED' ? phase : 'SEALED',
          }
        : { capturedSizeBytes, uploadMode: 'SEGMENTS' },
    );
    requestSync();
  }

  /** Settles when all of the audio lies on this device, else fails with a `SegmentedRecordingCaptureError`. */
  captureComplete = (): Promise<void> =>
    (this.#completed ??= orCaptureError(unlessSilent(this.#complete())));

  async #complete(): Promise<void> {
    const { primary } = this.capture;
    const [segments, parts] = await Promise.allSettled([this.#stopped, this.sealPrimary()]);
    await primary.settle();
    if (primary.unwritten.size > 0) {
      // Only as one file it has what this page still holds.
      await this.#update(() => ({ phase: 'FAILED' }));
      throw new Error('Recording audio is awaiting a successful local write');
    }
    this.#isSafe = true;
    retainedCaptures.delete(this.localId);
    await this.#releaseClaim();
    this.#takeUpAgain();
    if (parts.status === 'rejected') throw parts.reason;
    const copy = await recordings.get(this.localId);
    // A recording that is gone has arrived already.
    if (segments.status === 'rejected' && copy && !copy.multipartSealed) throw segments.reason;
  }

  /** The user may have signed in again meanwhile. Not awaited: looking through the device may wait for this recording. */
  #takeUpAgain(): void {
    const { ownerId } = this.capture.copy;
    if (this.isForRecovery && currentPeriod().ownerId === ownerId)
      void activateRecordingUploadRecoveries(ownerId);
  }

  /** This page waits for nothing more: whoever looks after all that is left on the device may take it up. */
  async leave(): Promise<void> {
    this.#left.abort();
    await this.#releaseClaim();
  }

  /** Lets others take up the recording, once this page has nothing to add and waits for nothing. */
  async #releaseClaim(): Promise<void> {
    if (!this.#isSafe || !(this.#left.signal.aborted || this.isForRecovery)) return;
    await this.capture.claim.release();
  }

  /** Lets the sound into its moment, once it is said whether that has the live transcript. */
  setTarget = (target: RecordingTarget): Promise<void> => this.capture.setTarget(target);

  /** The whole file. */
  localRecording = async (): Promise<File> => {
    await this.captureComplete().catch(() => {});
    const { copy, primary, clock } = this.capture;
    const startedAt = new Date(clock.startedAt).toISOString();
    return orCaptureError(
      assembleCapturedRecordingFile(this.localId, { ...copy, startedAt }, primary),
    );
  };

  /** Keeps all of it as one file beside the pieces. Whether that lies on the disk. */
  async keepFile(about: Omit<WholeFile, 'localId' | 'ownerId'>): Promise<KeptFile> {
    const { localId } = this;
    const { ownerId } = this.capture.copy;
    const kept = await keepFile({ ...about, localId, ownerId });
    if (currentPeriod().ownerId === ownerId) showProgress(localId, 0);
    if (!kept.durable) return kept;
    this.#isSafe = true;
    this.capture.primary.unwritten.clear();
    retainedCaptures.delete(localId);
    await this.#releaseClaim();
    return kept;
  }

  /** The user is back: what could not be written is kept with the other copies. */
  async restoreLocalBackup(ownerId: number): Promise<void> {
    const { target, copy } = this.capture;
    // Until all of it was taken in, there is no whole file.
    if (ownerId !== copy.ownerId || !target || !this.#completed) return;
    const { momentId, fallback: fallbackMoment, realtimeFinalized } = target;
    const durationSec = Math.ceil(this.#durationMs / 1000);
    const file = await this.localRecording();
    await this.keepFile({ file, durationSec, momentId, fallbackMoment, realtimeFinalized });
  }

  /** Waits until the audio is in its moment. */
  async complete(signal?: AbortSignal): Promise<Delivery> {
    await this.captureComplete().catch(() => {});
    try {
      return await untilDelivered(this.localId, signal);
    } finally {
      await this.leave();
    }
  }
}
