import { partSizeBytes } from '../copies/limits.ts';
import type { SegmentedRecordingChunk, SegmentedRecordingPart } from '../copies/pieces.ts';
import { chunkId, storedPieces } from '../copies/piecesDatabase.ts';
import type { CaptureClock } from './captureClock.ts';

/** To join the hundreds of a part at once would hold up the page. */
const joinedAtOnce = 32;

interface PrimaryCopyPlan {
  localId: string;
  mimeType: string;
  clock: CaptureClock;
  /** A chunk could not be written. It stays in memory. */
  onChunkFailure(failure: unknown): void;
  onPartFailure(failure: unknown): void;
  onPart(): void;
}

/** Writes the recorder's own file to this device: each second at once, and many seconds as a part to be sent. */
export class PrimaryCopy {
  /** What only the memory holds, by sequence. */
  readonly unwritten = new Map<number, SegmentedRecordingChunk>();
  /** How many chunks there were. */
  sequence = 0;
  sizeBytes = 0;
  partCount = 0;
  partsSizeBytes = 0;
  #lastCapturedAt = 0;
  #journal = Promise.resolve();
  #parts = Promise.resolve();
  #next: Blob[] = [];
  #nextSize = 0;
  #arePartsBroken = false;

  constructor(private readonly plan: PrimaryCopyPlan) {}

  append(blob: Blob): void {
    const { localId, clock } = this.plan;
    const sequence = (this.sequence += 1);
    const capturedAt = (this.#lastCapturedAt = Math.round(clock.now()));
    const chunk = { id: chunkId(localId, sequence), localId, sequence, blob, capturedAt };
    this.sizeBytes += blob.size;
    this.unwritten.set(sequence, chunk);
    this.#journal = this.#journal.then(() => this.#write(chunk));
    if (this.#arePartsBroken) return;
    this.#next.push(blob);
    this.#nextSize += blob.size;
    if (this.#nextSize >= partSizeBytes) this.#closePart();
    else if (this.#next.length === joinedAtOnce) this.#next = [new Blob(this.#next)];
  }

  async #write(chunk: SegmentedRecordingChunk): Promise<void> {
    // A part may have taken it along meanwhile.
    if (!this.unwritten.has(chunk.sequence)) return;
    try {
      await this.#put(chunk);
    } catch (failure) {
      this.plan.onChunkFailure(failure);
      return;
    }
    // There is room again. The next page can use a recording only up to its first gap.
    for (const missed of this.unwritten.values())
      if (missed.sequence < chunk.sequence) await this.#put(missed).catch(() => {});
  }

  async #put(chunk: SegmentedRecordingChunk): Promise<void> {
    await storedPieces.putPrimaryChunk(chunk);
    this.unwritten.delete(chunk.sequence);
  }

  #closePart(): void {
    if (this.#next.length === 0) return;
    const { localId, mimeType } = this.plan;
    const blob = new Blob(this.#next, { type: mimeType });
    this.#next = [];
    this.#nextSize = 0;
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
      retryRound: 0,
      updatedAt: Date.now(),
    };
    // Only after the chunks that it holds: one that was written later would never be deleted.
    this.#parts = Promise.all([this.#parts, this.#journal]).then(() => this.#writePart(part));
  }

  async #writePart(part: SegmentedRecordingPart): Promise<void> {
    if (this.#arePartsBroken) return;
    try {
      await storedPieces.putMultipartPart(part);
    } catch (failure) {
      this.#arePartsBroken = true;
      this.#next = [];
      this.plan.onPartFailure(failure);
      return;
    }
    for (const sequence of this.unwritten.keys())
      if (sequence <= part.lastPrimarySequence!) this.unwritten.delete(sequence);
    this.plan.onPart();
  }

  /** Settles when the last part is written. Whether all of the file is in parts then. */
  async seal(): Promise<boolean> {
    if (!this.#arePartsBroken) this.#closePart();
    await this.#parts;
    return !this.#arePartsBroken && this.partCount > 0;
  }

  /** Settles when all chunks are written, or have failed to be. */
  async settle(): Promise<void> {
    await this.#journal;
    await this.#parts;
  }
}
