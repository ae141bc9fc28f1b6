import { thrownMessage } from '#base/thrownMessage.ts';
import { assembleCapturedRecordingFile } from '../copies/assemble.ts';
import type { CaptureClaim } from '../copies/captureClaim.ts';
import type { Copy, RecordingTarget } from '../copies/copy.ts';
import { showProgress } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import { SegmentedRecordingCaptureError } from '../copies/failures.ts';
import { keepFile, type KeptFile, type WholeFile } from '../copies/keepFile.ts';
import { currentPeriod } from '../copies/period.ts';
import { retainedCaptures } from '../copies/retainedCaptures.ts';
import { unlessSilent } from '../copies/silentDatabase.ts';
import { inParts } from '../copies/uploadStrategy.ts';
import { activateRecordingUploadRecoveries } from '../recovery/unsentRecordings.ts';
import { untilDelivered } from '../sending/deliver.ts';
import type { Delivery } from '../sending/uploadSteps.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import type { CaptureClock } from './captureClock.ts';
import type { PrimaryCopy } from './primaryCopy.ts';
import type { SegmentEncoders } from './segmentEncoders.ts';

/** What `SegmentedRecordingFinish` needs of a capture. */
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

/** Turns any failure into a `SegmentedRecordingCaptureError`. Callers then use the audio that is still in memory. */
async function orCaptureError<Result>(step: Promise<Result>): Promise<Result> {
  try {
    return await step;
  } catch (failure) {
    if (failure instanceof SegmentedRecordingCaptureError) throw failure;
    throw new SegmentedRecordingCaptureError(thrownMessage(failure), { cause: failure });
  }
}

/** Stores the rest of a recording after its capture has stopped, and waits for the upload. */
export class SegmentedRecordingFinish {
  readonly localId: string;
  readonly #endTime: number;
  readonly #segmentsSealed: Promise<void>;
  #partsSealed?: Promise<void>;
  #allStored?: Promise<void>;
  /** Whether all audio is on the disk. */
  #isOnDisk = false;
  /** Aborted when this page no longer waits for the upload, for example because the user has signed out. */
  readonly #waitEnd = new AbortController();

  constructor(private readonly capture: StoppedCapture) {
    this.localId = capture.copy.localId;
    this.#endTime = capture.clock.now();
    this.#segmentsSealed = this.#sealSegments(capture.segments.finish());
    this.#segmentsSealed.catch(() => {});
    const { signal } = this.#waitEnd;
    currentPeriod().end.signal.addEventListener('abort', () => void this.stopWaiting(), { signal });
  }

  /** Whether the last part is closed or being closed, so that no more sound can be added. */
  get isSealing(): boolean {
    return this.#partsSealed !== undefined;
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
      // If the parts are complete, the recording can be uploaded without segments.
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

  /** Closes the last part, so that the upload in parts can be completed. */
  sealPrimary = (): Promise<void> => (this.#partsSealed ??= this.#sealPrimary());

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

  /** Waits until all audio is on the disk. Throws a `SegmentedRecordingCaptureError` if some of it can't be written. */
  captureComplete = (): Promise<void> =>
    (this.#allStored ??= orCaptureError(unlessSilent(this.#complete())));

  async #complete(): Promise<void> {
    const { primary } = this.capture;
    const [segments, parts] = await Promise.allSettled([this.#segmentsSealed, this.sealPrimary()]);
    await primary.untilWritesEnd();
    if (primary.unwritten.size > 0) {
      // Some chunks are only in memory, so the stored parts have gaps. The recording can only be uploaded as a whole
      // file.
      await this.#update(() => ({ phase: 'FAILED' }));
      throw new Error('Recording audio is awaiting a successful local write');
    }
    this.#isOnDisk = true;
    retainedCaptures.delete(this.localId);
    await this.#releaseClaim();
    this.#uploadForReturnedUser();
    if (parts.status === 'rejected') throw parts.reason;
    const copy = await recordings.get(this.localId);
    // Without a copy, the recording has already been uploaded, so the failure doesn't matter.
    if (segments.status === 'rejected' && copy && !copy.multipartSealed) throw segments.reason;
  }

  /**
   * Starts the upload if the user has signed in again. Doesn't wait for the upload, because the upload may wait for
   * this recording.
   */
  #uploadForReturnedUser(): void {
    const { ownerId } = this.capture.copy;
    if (this.#waitEnd.signal.aborted && currentPeriod().ownerId === ownerId)
      void activateRecordingUploadRecoveries(ownerId);
  }

  /** Stops waiting for the upload. From now on, any window may continue with the recording. */
  async stopWaiting(): Promise<void> {
    this.#waitEnd.abort();
    await this.#releaseClaim();
  }

  /**
   * Lets other windows continue with the recording, once all audio is stored and this page no longer waits for the
   * upload.
   */
  async #releaseClaim(): Promise<void> {
    if (this.#isOnDisk && this.#waitEnd.signal.aborted) await this.capture.claim.release();
  }

  /**
   * Sets the moment to which the recording belongs. The sound is added to the moment once `realtimeFinalized` is known.
   */
  setTarget = (target: RecordingTarget): Promise<void> => this.capture.setTarget(target);

  /** Returns the whole recording as one file. */
  localRecording = async (): Promise<File> => {
    await this.captureComplete().catch(() => {});
    const { copy, primary, clock } = this.capture;
    const startedAt = new Date(clock.startedAt).toISOString();
    return orCaptureError(
      assembleCapturedRecordingFile(this.localId, { ...copy, startedAt }, primary),
    );
  };

  /** Stores the recording as one file in addition to its pieces. The result says whether the file is on the disk. */
  async keepFile(file: Omit<WholeFile, 'localId' | 'ownerId'>): Promise<KeptFile> {
    const { localId } = this;
    const { ownerId } = this.capture.copy;
    const kept = await keepFile({ ...file, localId, ownerId });
    if (currentPeriod().ownerId === ownerId) showProgress(localId, 0);
    if (!kept.durable) return kept;
    this.#isOnDisk = true;
    this.capture.primary.unwritten.clear();
    retainedCaptures.delete(localId);
    await this.#releaseClaim();
    return kept;
  }

  /**
   * Stores audio that couldn't be written before. Called in each search for unsent recordings, because the disk may
   * have room now.
   */
  async restoreLocalBackup(ownerId: number): Promise<void> {
    const { target, copy } = this.capture;
    // Before `captureComplete` is called, the recording isn't finished, so there is no whole file.
    if (ownerId !== copy.ownerId || !target || !this.#allStored) return;
    const { momentId, fallback: fallbackMoment, realtimeFinalized } = target;
    const durationSec = Math.ceil(this.#durationMs / 1000);
    const file = await this.localRecording();
    await this.keepFile({ file, durationSec, momentId, fallbackMoment, realtimeFinalized });
  }

  /** Waits until the audio has been added to its moment. */
  async complete(signal?: AbortSignal): Promise<Delivery> {
    await this.captureComplete().catch(() => {});
    try {
      return await untilDelivered(this.localId, signal);
    } finally {
      await this.stopWaiting();
    }
  }
}
