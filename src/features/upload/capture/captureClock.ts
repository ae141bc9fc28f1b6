/**
 * Current stretch of the live audio that the service receives for a managed recording. Each pause begins a new stretch.
 */
export interface ManagedAudioSegment {
  segmentId: string;
  mediaStartMs: bigint;
  mediaEndMs: bigint;
}

/**
 * Live audio is always a little late, and has its own clock. Only a larger difference means that some audio is missing.
 */
const toleratedMs = 2000;

/**
 * Tells the time within a recording, in milliseconds since 1970 and without the pauses. In a managed recording, the
 * time follows the live audio until live transcription ends.
 */
export class CaptureClock {
  /** From `performance.now()`, because the time of `Date.now()` may be changed during a recording. */
  #startedAt = performance.now();
  #pausedAt?: number;
  #pausedFor = 0;
  #detached?: { time: number; ownTime: number };
  /** Length of the sound that earlier pages have recorded for the same recording. This copy doesn't contain it. */
  #mediaBeforeMs = 0;

  /** `startedAt` may differ from this device's clock, because another device may have begun the recording. */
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

  /** Returns the length of the whole recording so far, including what earlier pages have recorded. */
  mediaTimeMs = (): number =>
    Math.max(0, Math.round(this.now() - this.startedAt + this.#mediaBeforeMs));

  /**
   * Starts the clock. `recordedMs` is the length of what earlier pages have recorded. Pass it only if the live audio is
   * shorter than that.
   */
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

  /**
   * Leaves out a time in which no sound came in, although the user hadn't paused. A negative value puts that time back.
   */
  leaveOut(ms: number): void {
    this.#pausedFor += ms;
  }

  /**
   * Stops following the live audio. If the live audio lacks a part of the recording, the clock jumps forward by that
   * part.
   */
  detach(): void {
    if (!this.segment || this.#detached) return;
    const ownTime = this.#ownTime;
    const hasMissed = ownTime - this.now() > toleratedMs;
    this.#detached = { time: hasMissed ? ownTime : this.now(), ownTime };
  }
}
