import { isId } from '#base/isId.ts';
import { randomUuid } from '#base/random.ts';
import { CaptureClaim, newLease } from '../copies/captureClaim.ts';
import type { Copy, RecordingTarget } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { RecordingOwnerChangedError } from '../copies/failures.ts';
import { segmentDuration } from '../copies/limits.ts';
import { beginPeriod, currentPeriod } from '../copies/period.ts';
import { storedPieces } from '../copies/piecesDatabase.ts';
import { retainedCaptures } from '../copies/retainedCaptures.ts';
import { inSegments } from '../copies/uploadStrategy.ts';
import { deliver } from '../sending/deliver.ts';
import { deleteWithUpload } from '../sending/discard.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import { CaptureClock, type ManagedAudioSegment } from './captureClock.ts';
import { SegmentedRecordingFinish, type StoppedCapture } from './captureFinish.ts';
import { PrimaryCopy } from './primaryCopy.ts';
import { SegmentEncoders } from './segmentEncoders.ts';

export interface SegmentedRecordingOptions {
  ownerId: number;
  stream: MediaStream;
  mimeType: string;
  filename: string;
  startedAt: Date;
  idempotencyKey: string;
  target: RecordingTarget;
  /** Managed recording to which this copy belongs. */
  managed?: { id: string; segment: () => ManagedAudioSegment };
  independentSegmentDurationMs?: number;
  /** Called when some of the audio couldn't be written to the disk. */
  onPersistenceError?: (failure: unknown) => void;
  /** Called after a write if the disk has all audio. */
  onAllWritten?: () => void;
}

/**
 * Stores and uploads a recording while it is running: the encoder's file in parts, and segments in case the service
 * can't use the parts.
 */
export class SegmentedRecordingCapture implements StoppedCapture {
  readonly localId: string;
  readonly clock: CaptureClock;
  readonly segments: SegmentEncoders;
  readonly primary: PrimaryCopy;
  target?: RecordingTarget;
  readonly #period = currentPeriod();
  #isStarted = false;
  #isAborted = false;
  #finish?: SegmentedRecordingFinish;

  constructor(
    readonly copy: Copy,
    readonly claim: CaptureClaim,
    private readonly options: SegmentedRecordingOptions,
  ) {
    const { localId, mimeType, startedAt, target } = copy;
    const { stream, managed, independentSegmentDurationMs } = options;
    this.localId = localId;
    this.target = target;
    const clock = new CaptureClock(Date.parse(startedAt), managed?.segment);
    this.clock = clock;
    this.segments = new SegmentEncoders({
      localId,
      stream,
      mimeType,
      clock,
      durationMs: segmentDuration(independentSegmentDurationMs),
      managed: managed?.segment,
      store: async (segment) => {
        if (this.#isActive) await storedPieces.putSegment(segment);
      },
    });
    this.primary = new PrimaryCopy({
      localId,
      mimeType,
      clock,
      onChunkFailure: (failure) => this.#retain(failure),
      onAllWritten: options.onAllWritten,
      onPart: this.requestSync,
      onPartFailure: (failure) => void this.#sendSegmentsInstead(failure).catch(() => {}),
    });
  }

  /** Whether audio may still be written. After a sign-out, audio is written only to finish the recording. */
  get #isActive(): boolean {
    return !this.#isAborted && (this.#finish !== undefined || this.#period === currentPeriod());
  }

  requestSync = (): void => {
    if (this.#period === currentPeriod()) deliver(this.localId).catch(() => {});
  };

  /** Keeps this object, so that a later search for unsent recordings can write the audio that the disk has refused. */
  #retain(failure: unknown): void {
    if (this.#isAborted) return;
    retainedCaptures.set(this.localId, this);
    this.options.onPersistenceError?.(failure);
  }

  async #sendSegmentsInstead(failure: unknown): Promise<void> {
    await recordings.change(this.localId, () => ({
      ...inSegments,
      error: uploadFailureMessage(failure),
    }));
    this.requestSync();
  }

  /**
   * Starts the copy. `recordedMs`, the length of what earlier pages have recorded, is needed only if the live audio is
   * shorter.
   */
  async start(recordedMs?: number): Promise<void> {
    if (this.#isStarted || this.#finish || this.#isAborted) return;
    this.#isStarted = true;
    this.clock.start(recordedMs);
    this.segments.start();
    this.claim.keepLease(() =>
      this.segments.abandon(new Error('Recording capture lease was lost')),
    );
    const startedAt = new Date(this.clock.startedAt).toISOString();
    // If this fails, the copy keeps the time at which it was created, which is close enough.
    await recordings.change(this.localId, () => ({ startedAt })).catch(() => {});
    this.requestSync();
  }

  /** Stores the next second of the encoder's file. */
  appendPrimaryChunk(blob: Blob): void {
    if (!this.#isActive || blob.size === 0 || this.#finish?.isSealing) return;
    this.primary.append(blob);
  }

  /** Pauses the copy. `drained` settles when the live audio up to the pause has been captured and stored. */
  pause(drained?: Promise<unknown>): void {
    if (this.#finish || this.clock.isPaused) return;
    this.segments.pause(drained);
    this.clock.pause();
  }

  resume(): void {
    if (this.#finish || !this.clock.isPaused) return;
    this.clock.resume();
    this.segments.resume();
  }

  /**
   * Sets the moment to which the recording belongs. The sound is added to the moment once `realtimeFinalized` is known.
   */
  async setTarget(target: RecordingTarget): Promise<void> {
    if (!this.#isActive) return;
    const { target: targetBefore } = this;
    const momentId = target.momentId ?? targetBefore?.momentId;
    // The title in `fallback` is needed again if the moment is deleted.
    const fallback = targetBefore?.fallback ?? target.fallback;
    const realtimeFinalized = target.realtimeFinalized ?? targetBefore?.realtimeFinalized;
    this.target = { momentId, fallback, realtimeFinalized };
    await recordings.change(this.localId, () => ({
      target: this.target,
      attachmentTargetConfirmed: realtimeFinalized !== undefined,
    }));
  }

  stop(): SegmentedRecordingFinish {
    return (this.#finish ??= new SegmentedRecordingFinish(this));
  }

  /**
   * Stops the recording because the user has signed out. The recording stays on this device until the user's next
   * sign-in.
   */
  stopForRecovery(): SegmentedRecordingFinish {
    const finish = this.stop();
    void finish.stopWaiting();
    return finish;
  }

  async restoreLocalBackup(ownerId: number): Promise<void> {
    await this.#finish?.restoreLocalBackup(ownerId);
  }

  /** Stops and deletes the recording. */
  async abort(): Promise<void> {
    if (this.#isAborted) return;
    this.#isAborted = true;
    retainedCaptures.delete(this.localId);
    this.segments.abandon(new Error('Recording capture was aborted'));
    await this.primary.untilWritesEnd();
    await (this.#period === currentPeriod()
      ? deleteWithUpload(this.localId)
      : recordings.delete(this.localId).catch(() => {}));
    await this.claim.release();
  }

  /** Returns the length of the recording so far, without the pauses. */
  mediaTimeMs = (): number => this.clock.mediaTimeMs();

  /** Stops following the clock of live transcription, because live transcription has ended. */
  detachFromRealtimeClock(): void {
    if (!this.#finish && !this.#isAborted) this.clock.detach();
  }
}

/** Creates the copy of a recording on this device. Wait for this before any sound is captured. */
export async function prepareSegmentedRecordingCapture(
  options: SegmentedRecordingOptions,
): Promise<SegmentedRecordingCapture> {
  const { ownerId, target, managed } = options;
  if (!isId(ownerId)) throw new Error('Recording owner is unavailable');
  void navigator.storage?.persist?.().catch(() => {});
  // The period normally begins at the sign-in, but that may have failed.
  const period = beginPeriod(ownerId);
  const localId = randomUuid();
  const now = Date.now();
  const copy: Copy = {
    localId,
    ownerId,
    recordingId: managed?.id,
    idempotencyKey: options.idempotencyKey,
    uploadMode: 'MULTIPART',
    multipartSealed: false,
    multipartPartCount: 0,
    multipartSizeBytes: 0,
    filename: options.filename,
    mimeType: options.mimeType,
    startedAt: options.startedAt.toISOString(),
    phase: 'CAPTURING',
    expectedSegmentCount: 0,
    durationMs: 0,
    retryRound: 0,
    target,
    attachmentTargetConfirmed: target.realtimeFinalized !== undefined,
    ...newLease(),
    localBackupDurable: false,
    createdAt: now,
    updatedAt: now,
  };
  const claim = new CaptureClaim(localId);
  await claim.take();
  try {
    await recordings.add(copy);
    if (period !== currentPeriod())
      throw new RecordingOwnerChangedError('Recording owner session changed');
  } catch (failure) {
    await claim.release();
    throw failure;
  }
  return new SegmentedRecordingCapture(copy, claim, options);
}
