/** How often the recorder delivers a piece. If the device fails, about this much video is lost. */
export const pieceLengthMs = 2000;
/** If the next piece takes longer than this, the device has slept. */
const longestPieceMs = 10_000;

/** Measures how much video is recorded, without pauses and without the time in which the device slept. */
export class VideoLength {
  /** The length until `#measuredAt`. */
  #measuredMs = 0;
  /** Undefined while nothing is recorded. */
  #measuredAt?: number = Date.now();

  get ms(): number {
    const now = Date.now();
    const latestMs = now - (this.#measuredAt ?? now);
    return Math.max(1, this.#measuredMs + (latestMs > longestPieceMs ? pieceLengthMs : latestMs));
  }

  /** Called when the recorder delivers a piece. A paused recorder may still deliver one. */
  addPiece(): void {
    if (this.#measuredAt === undefined) return;
    this.#measuredMs = this.ms;
    this.#measuredAt = Date.now();
  }

  pause(): void {
    this.#measuredMs = this.ms;
    this.#measuredAt = undefined;
  }

  resume(): void {
    this.#measuredAt = Date.now();
  }
}
