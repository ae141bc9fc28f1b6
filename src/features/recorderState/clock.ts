import { isDesktopHost } from '#hosts/facts.ts';
import { writeRecorder } from './recorderStore.ts';

const second = 1000;
/** The encoder delivers sound every second. After a longer gap than this, the device may have slept. */
const sleepMs = 5000;
/** The device has slept if the sound after a gap is shorter than this part of the gap. */
const leastSound = 0.25;
/** A chunk contains delayed sound if it is this many times longer than the time since the chunk before. */
const lateSound = 1.5;
/** If delayed sound arrives within this time after a supposed sleep, the device was only busy. */
const lateSoundMs = 30_000;

/** Whether the user can see the clock. The desktop application shows it in other windows, too. */
const isClockSeen = (): boolean => !document.hidden || isDesktopHost();

/**
 * Counts how long a take has recorded, without its pauses. All times come from `performance.now()`, because the clock
 * of the device may be changed during the recording.
 */
export class RecordingClock {
  /** The start of the recording, moved forward by the length of each pause. Undefined while nothing is recorded. */
  startedAt?: number;
  /** How much an earlier page had recorded before this page continued the recording. */
  offsetMs = 0;
  /** How many whole seconds this page has recorded. Kept after the stop, because saving needs the number. */
  elapsedSeconds = 0;
  /**
   * Called with the length of a gap that doesn't count, because nothing was recorded. Negative if the sound of that gap
   * arrives later.
   */
  onLeftOut?: (ms: number) => void;
  #pausedAt?: number;
  /** When the browser stopped delivering sound. Undefined while sound comes in. */
  #suspendedAt?: number;
  #lastSuspension = { from: 0, until: 0 };
  #ticker?: ReturnType<typeof setTimeout>;
  #lastDeliveryAt = 0;
  /**
   * When sound last came in, or a pause ended. Uses the clock of the device, because `performance.now()` stops while
   * some computers sleep.
   */
  lastSoundAt = 0;
  /** How much was recorded so far. This gives the average size of a second of sound. */
  readonly #recorded = { ms: 0, bytes: 0 };
  #sleep = { ms: 0, until: -Infinity };

  /** Starts the clock. `offsetMs` is the time that earlier pages have recorded. */
  start(offsetMs = 0): void {
    this.startedAt = this.#lastDeliveryAt = performance.now();
    this.lastSoundAt = Date.now();
    // The browser may have stopped the sound while the recording was being prepared.
    if (this.isSuspended) this.#suspendedAt = this.startedAt;
    this.offsetMs = offsetMs;
    this.refresh();
    this.#scheduleCount();
  }

  /**
   * Returns the milliseconds until the next second is complete. Other regular work waits for the same time, so that the
   * page wakes up only once.
   */
  get untilNextSecond(): number {
    return second - ((this.recordedMs - this.offsetMs) % second);
  }

  /** Counts each second when it is complete. During a pause, no timer runs. */
  #scheduleCount(): void {
    clearTimeout(this.#ticker);
    if (this.startedAt === undefined || this.isPaused || this.isSuspended) return;
    this.#ticker = setTimeout(() => {
      if (isClockSeen()) this.refresh();
      else this.#count();
      this.#scheduleCount();
    }, this.untilNextSecond);
  }

  /** Returns how many milliseconds have been recorded, including those of earlier pages. */
  get recordedMs(): number {
    const { startedAt, offsetMs } = this;
    return startedAt === undefined
      ? offsetMs
      : offsetMs + (this.#pausedAt ?? this.#suspendedAt ?? performance.now()) - startedAt;
  }

  #count(): void {
    if (this.startedAt !== undefined)
      this.elapsedSeconds = Math.floor((this.recordedMs - this.offsetMs) / second);
  }

  #leaveOut(ms: number): void {
    if (this.startedAt === undefined) return;
    this.startedAt += ms;
    this.refresh();
    this.onLeftOut?.(ms);
  }

  /**
   * Notes that the encoder has delivered sound. If there is little sound after a long gap, the device has slept, and
   * the gap doesn't count.
   */
  addSound(bytes: number): void {
    this.lastSoundAt = Date.now();
    // `endSuspension` subtracts the whole interruption when it ends.
    if (this.isSuspended) return;
    const now = performance.now();
    const ms = now - this.#lastDeliveryAt;
    this.#lastDeliveryAt = now;
    const soundMs = bytes / (this.#recorded.bytes / this.#recorded.ms);
    if (ms > sleepMs && soundMs < ms * leastSound) {
      this.#sleep = { ms: ms - second, until: now };
      this.#leaveOut(ms - second);
      return;
    }
    if (now - this.#sleep.until < lateSoundMs && soundMs > ms * lateSound) {
      const lateMs = Math.min(this.#sleep.ms, soundMs - ms);
      this.#sleep.ms -= lateMs;
      this.#leaveOut(-lateMs);
      return;
    }
    this.#recorded.ms += ms;
    this.#recorded.bytes += bytes;
  }

  get isSuspended(): boolean {
    return this.#suspendedAt !== undefined;
  }

  /** Stops counting, because the browser delivers no sound although the recording isn't paused. */
  suspend(): void {
    if (this.isPaused) return;
    this.#suspendedAt ??= performance.now();
    if (this.startedAt !== undefined) this.refresh();
  }

  /** Continues to count when the browser delivers sound again. */
  endSuspension(): void {
    if (this.#suspendedAt === undefined) return;
    const until = performance.now();
    const ms = until - this.#suspendedAt;
    this.#lastSuspension = { from: this.#suspendedAt, until };
    this.#suspendedAt = undefined;
    this.#lastDeliveryAt += ms;
    this.#leaveOut(ms);
    this.#scheduleCount();
  }

  /** Whether the browser delivered no sound at that time, given as a value of `performance.now()`. */
  wasSuspendedAt(time: number): boolean {
    const { from, until } = this.#lastSuspension;
    return time > (this.#suspendedAt ?? Infinity) || (time > from && time < until);
  }

  /** Updates the recorded time that every page shows. */
  refresh(): void {
    this.#count();
    const elapsed = Math.floor(Math.max(0, this.offsetMs) / second + this.elapsedSeconds);
    writeRecorder({ elapsed });
  }

  get isPaused(): boolean {
    return this.#pausedAt !== undefined;
  }

  pause(): void {
    this.endSuspension();
    this.#pausedAt = performance.now();
    this.refresh();
  }

  resume(): void {
    if (this.startedAt !== undefined && this.#pausedAt !== undefined)
      this.startedAt += performance.now() - this.#pausedAt;
    this.#pausedAt = undefined;
    this.#lastDeliveryAt = performance.now();
    this.lastSoundAt = Date.now();
    this.#scheduleCount();
  }

  /** Stops the clock. The last time stays on the screen while the recording is being saved. */
  stop(): void {
    this.endSuspension();
    this.refresh();
    this.end();
  }

  /** Stops the clock without updating the time on the screen. */
  end(): void {
    clearTimeout(this.#ticker);
    this.startedAt = undefined;
  }
}
