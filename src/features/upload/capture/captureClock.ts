/** The stretch of audio that the service manages just now. */
export interface ManagedAudioSegment {
  segmentId: string;
  mediaStartMs: bigint;
  mediaEndMs: bigint;
}

/** Live sound is a little behind, and counts by a clock of its own. */
const toleratedMs = 2000;

/**
 * Tells when something was recorded, in milliseconds since 1970: the pauses take no time. A recording that the service
 * manages counts the audio that it was given, until the live transcription ends.
 */
export class CaptureClock {
  /** On the clock of `performance.now()`, which nobody sets anew in the middle. */
  #startedAt = performance.now();
  #pausedAt?: number;
  #pausedFor = 0;
  #detached?: { time: number; ownTime: number };
  /** What earlier pages have recorded of the same recording, which is not in this copy. */
  #mediaBeforeMs = 0;

  /** `startedAt`: as the recording counts, which another page may have begun by another clock. */
  constructor(
    public startedAt: number,
    private readonly segment?: () => ManagedAudioSegment,
  ) {}

  get #ownTime(): number {
    return (
      this.startedAt + (this.#pausedAt ?? performance.now()) - this.#startedAt - this.#pausedFor
    );
  }

  now(): number {
    if (this.#detached) return this.#detached.time + this.#ownTime - this.#detached.ownTime;
    if (this.segment)
      return this.startedAt + Number(this.segment().mediaEndMs) - this.#mediaBeforeMs;
    return this.#ownTime;
  }

  /** How far the whole recording has come. */
  mediaTimeMs = (): number =>
    Math.max(0, Math.round(this.now() - this.startedAt + this.#mediaBeforeMs));

  /** `recordedMs`: what earlier pages have recorded, where the managed audio says less. */
  start(recordedMs?: number): void {
    const now = performance.now();
    this.startedAt += now - this.#startedAt;
    this.#startedAt = now;
    this.#mediaBeforeMs = Number(this.segment?.().mediaEndMs ?? 0);
    if (recordedMs === undefined) return;
    this.detach();
    this.#mediaBeforeMs = recordedMs;
  }

  get isPaused(): boolean {
    return this.#pausedAt !== undefined;
  }

  pause(): void {
    this.#pausedAt ??= performance.now();
  }

  resume(): void {
    if (this.#pausedAt !== undefined) this.#pausedFor += performance.now() - this.#pausedAt;
    this.#pausedAt = undefined;
  }

  /** For so long nothing was heard, though nobody has paused. Below 0: it was heard after all. */
  leaveOut(ms: number): void {
    this.#pausedFor += ms;
  }

  /** Counts by itself. What live sound has missed of the recording counts, too. */
  detach(): void {
    if (!this.segment || this.#detached) return;
    const ownTime = this.#ownTime;
    const hasMissed = ownTime - this.now() > toleratedMs;
    this.#detached = { time: hasMissed ? ownTime : this.now(), ownTime };
  }
}
