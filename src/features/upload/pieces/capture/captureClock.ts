/** The stretch of audio that the service manages just now. */
export interface ManagedAudioSegment {
  segmentId: string;
  mediaStartMs: bigint;
  mediaEndMs: bigint;
}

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
    this.startedAt = Date.now();
    this.#startedAt = performance.now();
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

  /** The device has slept, and heard nothing for so long. */
  leaveOut(sleptMs: number): void {
    this.#pausedFor += sleptMs;
  }

  detach(): void {
    if (this.segment) this.#detached ??= { time: this.now(), ownTime: this.#ownTime };
  }
}
