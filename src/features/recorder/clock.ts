import { isDesktopHost } from '#hosts/facts.ts';
import { showElapsed } from './changes.ts';

const second = 1000;
/** In milliseconds. The recorder hands over its sound each second: after so long the device may have slept. */
const sleepMs = 5000;
/** Less than this part of the usual sound is that of the second after a sleep. */
const leastSound = 0.25;

/** A desktop shows the time in other windows, too. */
const isClockSeen = (): boolean => !document.hidden || isDesktopHost();

/**
 * Counts how long has been recorded, without the pauses. All times are in milliseconds on the clock of
 * `performance.now()`: that of the device may be set anew in the middle.
 */
export class RecordingClock {
  /** Moved on by every pause. Absent while nothing is recorded. */
  startedAt?: number;
  /** What an earlier page has recorded already. */
  offsetMs = 0;
  /** Of this page, in whole seconds. Stays after the stop, for the finish. */
  elapsedSeconds = 0;
  #pausedAt?: number;
  #ticker?: ReturnType<typeof setInterval>;
  #heardAt = 0;
  /** What came of the recorder so far, in milliseconds and bytes. */
  readonly #heard = { ms: 0, bytes: 0 };

  /** `offsetMs`: what an earlier page has recorded of it. */
  start(offsetMs = 0): void {
    this.startedAt = this.#heardAt = performance.now();
    this.offsetMs = offsetMs;
    this.refresh();
    this.#ticker = setInterval(() => (isClockSeen() ? this.refresh() : this.#count()), second);
  }

  /** In milliseconds, with what an earlier page has recorded. */
  get recordedMs(): number {
    const { startedAt, offsetMs } = this;
    return startedAt === undefined
      ? offsetMs
      : offsetMs + (this.#pausedAt ?? performance.now()) - startedAt;
  }

  #count(): void {
    if (this.startedAt !== undefined)
      this.elapsedSeconds = Math.floor((this.recordedMs - this.offsetMs) / second);
  }

  /**
   * The recorder has handed over what it has heard since the last time. A laptop that was closed has heard nothing, though
   * the clock went on; a page that only stood still gets all of it at once. Returns for how many milliseconds it has slept.
   */
  hear(bytes: number): number {
    const now = performance.now();
    const ms = now - this.#heardAt;
    this.#heardAt = now;
    const usual = (this.#heard.bytes / this.#heard.ms) * ms;
    if (this.startedAt !== undefined && ms > sleepMs && bytes < usual * leastSound) {
      this.startedAt += ms - second;
      this.refresh();
      return ms - second;
    }
    this.#heard.ms += ms;
    this.#heard.bytes += bytes;
    return 0;
  }

  /** Shows how long has been recorded. */
  refresh(): void {
    this.#count();
    showElapsed(Math.floor(Math.max(0, this.offsetMs) / second + this.elapsedSeconds));
  }

  get isPaused(): boolean {
    return this.#pausedAt !== undefined;
  }

  pause(): void {
    this.#pausedAt = performance.now();
    this.refresh();
  }

  resume(): void {
    if (this.startedAt !== undefined && this.#pausedAt !== undefined)
      this.startedAt += performance.now() - this.#pausedAt;
    this.#pausedAt = undefined;
    this.#heardAt = performance.now();
  }

  /** The time shown stays: it is the length of what is being saved. */
  stop(): void {
    this.refresh();
    this.end();
  }

  /** Counts no more, and shows nothing. */
  end(): void {
    clearInterval(this.#ticker);
    this.startedAt = undefined;
  }
}
