/** The live audio of a managed recording since its start or the last pause. */
export interface ManagedAudioSegment {
  segmentId: string;
  mediaStartMs: bigint;
  mediaEndMs: bigint;
}

/** If the live audio is behind by more than this time, some audio is missing. */
const toleratedMs = 2000;

/**
 * Clock of a recording, in milliseconds since the epoch, that stops during pauses. In a managed recording, the clock
 * follows the live audio.
 */
export class CaptureClock {
  /** From `performance.now()`, because the time of `Date.now()` may be changed during a recording. */
  #startedAt = performance.now();
  #pausedAt?: number;
  #pausedFor = 0;
  #detached?: { time: number; ownTime: number };
  /** Length of the sound that earlier pages have recorded. The copy of this page doesn't contain that sound. */
  #mediaBeforeMs = 0;

  /**
   * `startedAt` is when the recording began. Don't compare it with `Date.now()`, because the time of the device may
   * have been changed since then.
   */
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
   * Starts the clock. `recordedMs`, the length of what earlier pages have recorded, is needed only if the live audio is
   * shorter.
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

  /** Excludes a gap without sound from the recorded time. A negative value adds the time again. */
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
