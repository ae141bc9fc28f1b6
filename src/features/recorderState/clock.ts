import { writeRecorder } from './recorderStore.ts';
import { SoundGaps } from './soundGaps.ts';

const second = 1000;

/**
 * Counts how long a take has recorded, without its pauses. All times except `lastSoundAt` come from
 * `performance.now()`, because the clock of the device may be changed during the recording.
 */
export class RecordingClock {
  /** The start of the recording, moved forward by the length of each pause. Undefined while nothing is recorded. */
  startedAt?: number;
  /** How much an earlier page had recorded before this page continued the recording. */
  offsetMs = 0;
  /** How many whole seconds this page has recorded. Kept after the stop, because saving needs the number. */
  elapsedSeconds = 0;
  /**
   * When sound last came in, or a pause ended. Uses the clock of the device, because `performance.now()` stops while
   * some computers sleep.
   */
  lastSoundAt = 0;
  /**
   * Called with the length of a gap that doesn't count, because nothing was recorded. Negative if the sound of that gap
   * arrives later.
   */
  onLeftOut?: (ms: number) => void;
  /** Set while the clock stands still. In a suspension, the browser delivers no sound although there is no pause. */
  #halted?: { at: number; by: 'pause' | 'suspension' };
  #lastSuspension = { from: 0, until: 0 };
  #ticker?: ReturnType<typeof setTimeout>;
  readonly #gaps = new SoundGaps();

  /** Starts the clock. `offsetMs` is the time that earlier pages have recorded. */
  start(offsetMs = 0): void {
    this.startedAt = performance.now();
    this.#gaps.begin();
    this.lastSoundAt = Date.now();
    // The browser may have stopped the sound while the recording was being prepared.
    if (this.#halted) this.#halted.at = this.startedAt;
    this.offsetMs = offsetMs;
    this.refresh();
    this.#scheduleCount();
  }

  /** Counts each second when it is complete. While the clock stands still, no timer runs. */
  #scheduleCount(): void {
    clearTimeout(this.#ticker);
    if (this.startedAt === undefined || this.#halted) return;
    const untilNextSecond = second - ((this.recordedMs - this.offsetMs) % second);
    this.#ticker = setTimeout(() => {
      // The timer may fire shortly before the full second. Set the next timer first, because the second may become
      // complete during `refresh`, and would then be skipped.
      this.#scheduleCount();
      this.refresh();
    }, untilNextSecond);
  }

  /** Returns how many milliseconds have been recorded, including those of earlier pages. */
  get recordedMs(): number {
    const { startedAt, offsetMs } = this;
    if (startedAt === undefined) return offsetMs;
    return offsetMs + (this.#halted?.at ?? performance.now()) - startedAt;
  }

  #leaveOut(ms: number): void {
    if (this.startedAt === undefined) return;
    this.startedAt += ms;
    this.refresh();
    this.onLeftOut?.(ms);
  }

  /** Notes that the encoder has delivered sound. If the device has slept before that, the gap doesn't count. */
  addSound(bytes: number): void {
    this.lastSoundAt = Date.now();
    // `endSuspension` subtracts the whole interruption when it ends.
    if (this.isSuspended) return;
    const sleptMs = this.#gaps.add(bytes);
    if (sleptMs !== 0) this.#leaveOut(sleptMs);
  }

  get isSuspended(): boolean {
    return this.#halted?.by === 'suspension';
  }

  /** Stops counting, because the browser delivers no sound although the recording isn't paused. */
  suspend(): void {
    if (this.#halted) return;
    this.#halted = { at: performance.now(), by: 'suspension' };
    if (this.startedAt !== undefined) this.refresh();
  }

  /** Continues to count when the browser delivers sound again. */
  endSuspension(): void {
    if (this.#halted?.by !== 'suspension') return;
    const from = this.#halted.at;
    const until = performance.now();
    this.#halted = undefined;
    this.#lastSuspension = { from, until };
    this.#gaps.leaveOut(until - from);
    this.#leaveOut(until - from);
    this.#scheduleCount();
  }

  /** Whether the browser delivered no sound at that time, given as a value of `performance.now()`. */
  wasSuspendedAt(time: number): boolean {
    if (this.#halted?.by === 'suspension' && time > this.#halted.at) return true;
    const { from, until } = this.#lastSuspension;
    return time > from && time < until;
  }

  /** Updates the recorded time that every page shows. */
  refresh(): void {
    if (this.startedAt !== undefined)
      this.elapsedSeconds = Math.floor((this.recordedMs - this.offsetMs) / second);
    const elapsed = Math.floor(Math.max(0, this.offsetMs) / second + this.elapsedSeconds);
    writeRecorder({ elapsed });
  }

  pause(): void {
    this.endSuspension();
    this.#halted = { at: performance.now(), by: 'pause' };
    this.refresh();
  }

  resume(): void {
    const now = performance.now();
    if (this.startedAt !== undefined && this.#halted) this.startedAt += now - this.#halted.at;
    this.#halted = undefined;
    this.#gaps.begin();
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
