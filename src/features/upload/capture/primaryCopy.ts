import { abortableDelay } from '#base/abortable.ts';
import { partSizeBytes } from '../copies/limits.ts';
import type { SegmentedRecordingChunk, SegmentedRecordingPart } from '../copies/pieces.ts';
import { chunkId, storedPieces } from '../copies/piecesDatabase.ts';
import type { CaptureClock } from './captureClock.ts';

/** Chunks are joined in groups of this size. Joining the hundreds of chunks of a part at once would block the page. */
const chunksPerBlob = 32;

const retryDelayMs = 150;

/** Writes again after a failure, because Safari sometimes drops the connection to its database for a moment. */
const writeTwice = (write: () => Promise<void>): Promise<void> =>
  write().catch(() => abortableDelay(retryDelayMs).then(write));

interface PrimaryCopyPlan {
  localId: string;
  mimeType: string;
  clock: CaptureClock;
  /** Called when a chunk couldn't be written. The chunk stays in memory. */
  onChunkFailure(failure: unknown): void;
  /** Called after a write if all chunks are on the disk. */
  onAllWritten?(): void;
  onPartFailure(failure: unknown): void;
  onPart(): void;
}

/**
 * Writes the file of the encoder to the disk during the recording: each second as a chunk, and many chunks together as
 * a part for the upload.
 */
export class PrimaryCopy {
  /** Chunks that exist only in memory, by sequence number. */
  readonly unwritten = new Map<number, SegmentedRecordingChunk>();
  /** Number of chunks so far. */
  sequence = 0;
  sizeBytes = 0;
  partCount = 0;
  partsSizeBytes = 0;
  #lastCapturedAt = 0;
  #chunkWrites = Promise.resolve();
  #partWrites = Promise.resolve();
  #nextPart: Blob[] = [];
  #nextPartSize = 0;
  #arePartsBroken = false;

  constructor(private readonly plan: PrimaryCopyPlan) {}

  /** Number of chunks since the first one that is not on the disk yet. */
  get unwrittenChunks(): number {
    const [first] = this.unwritten.keys();
    return first === undefined ? 0 : this.sequence - first + 1;
  }

  append(blob: Blob): void {
    const { localId, clock } = this.plan;
    const sequence = (this.sequence += 1);
    const capturedAt = (this.#lastCapturedAt = Math.round(clock.now()));
    const chunk = { id: chunkId(localId, sequence), localId, sequence, blob, capturedAt };
    this.sizeBytes += blob.size;
    this.unwritten.set(sequence, chunk);
    this.#chunkWrites = this.#chunkWrites.then(() => this.#write(chunk));
    if (this.#arePartsBroken) return;
    this.#nextPart.push(blob);
    this.#nextPartSize += blob.size;
    if (this.#nextPartSize >= partSizeBytes) this.#closePart();
    else if (this.#nextPart.length === chunksPerBlob) this.#nextPart = [new Blob(this.#nextPart)];
  }

  async #write(chunk: SegmentedRecordingChunk): Promise<void> {
    try {
      await writeTwice(() => this.#put(chunk));
    } catch (failure) {
      this.plan.onChunkFailure(failure);
      return;
    }
    // The disk has room again, so write the chunks that failed before. If this page is lost, only the chunks before the
    // first gap can be used.
    for (const missed of this.unwritten.values())
      if (missed.sequence < chunk.sequence) await this.#put(missed).catch(() => {});
    if (this.unwritten.size === 0) this.plan.onAllWritten?.();
  }

  async #put(chunk: SegmentedRecordingChunk): Promise<void> {
    // The chunk may already be on the disk as a piece of a part.
    if (!this.unwritten.has(chunk.sequence)) return;
    await storedPieces.putPrimaryChunk(chunk);
    this.unwritten.delete(chunk.sequence);
  }

  #closePart(): void {
    if (this.#nextPart.length === 0) return;
    const { localId, mimeType } = this.plan;
    const blob = new Blob(this.#nextPart, { type: mimeType });
    this.#nextPart = [];
    this.#nextPartSize = 0;
    this.partCount += 1;
    this.partsSizeBytes += blob.size;
    const part: SegmentedRecordingPart = {
      id: `${localId}:part:${this.partCount}`,
      localId,
      partNumber: this.partCount,
      blob,
      sizeBytes: blob.size,
      phase: 'LOCAL_ONLY',
      lastPrimarySequence: this.sequence,
      lastPrimaryCapturedAt: this.#lastCapturedAt,
      updatedAt: Date.now(),
    };
    // Storing a part deletes its chunks. So write the chunks first, because a chunk that is written later would never
    // be deleted.
    this.#partWrites = Promise.all([this.#partWrites, this.#chunkWrites]).then(() =>
      this.#writePart(part),
    );
  }

  async #writePart(part: SegmentedRecordingPart): Promise<void> {
    if (this.#arePartsBroken) return;
    try {
      await writeTwice(() => storedPieces.putMultipartPart(part));
    } catch (failure) {
      this.#arePartsBroken = true;
      this.#nextPart = [];
      this.plan.onPartFailure(failure);
      return;
    }
    for (const sequence of this.unwritten.keys())
      if (sequence <= part.lastPrimarySequence!) this.unwritten.delete(sequence);
    this.plan.onPart();
  }

  /** Writes the last part. Returns whether the parts hold the whole file. */
  async seal(): Promise<boolean> {
    if (!this.#arePartsBroken) this.#closePart();
    await this.#partWrites;
    return !this.#arePartsBroken && this.partCount > 0;
  }

  /** Waits until each chunk is either written or has failed. */
  async untilWritesEnd(): Promise<void> {
    await this.#chunkWrites;
    await this.#partWrites;
  }
}
