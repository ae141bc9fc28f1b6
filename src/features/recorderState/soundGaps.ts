const second = 1000;
/** The encoder delivers sound every second. After a longer gap than this, the device may have slept. */
const sleepMs = 5000;
/** The device has slept if the sound after a gap is shorter than this part of the gap. */
const leastSound = 0.25;
/** A chunk contains delayed sound if it is this many times longer than the time since the chunk before. */
const lateSound = 1.5;
/** If delayed sound arrives within this time after a supposed sleep, the device was only busy. */
const lateSoundMs = 30_000;

/** Finds the gaps of a recording in which the device slept. Judges them by the size of the sound that arrives. */
export class SoundGaps {
  /** When sound was last delivered. Like all times here, a value of `performance.now()`. */
  #deliveredAt = 0;
  /** How much was recorded so far. This gives the average size of a second of sound. */
  readonly #recorded = { ms: 0, bytes: 0 };
  /** The last gap that looked like a sleep. `ms` is its length, without sound that has arrived late. */
  #sleep = { ms: 0, until: -Infinity };

  /** Begins to measure, at the start of the recording or after a pause. */
  begin(): void {
    this.#deliveredAt = performance.now();
  }

  /** Excludes an interruption of known length, which is no sleep. */
  leaveOut(ms: number): void {
    this.#deliveredAt += ms;
  }

  /**
   * Notes that the encoder has delivered sound. Returns for how many milliseconds before that the device slept. Negative
   * if this sound was recorded in a gap that looked like a sleep.
   */
  add(bytes: number): number {
    const now = performance.now();
    const ms = now - this.#deliveredAt;
    this.#deliveredAt = now;
    const soundMs = bytes / (this.#recorded.bytes / this.#recorded.ms);
    if (ms > sleepMs && soundMs < ms * leastSound) {
      this.#sleep = { ms: ms - second, until: now };
      return this.#sleep.ms;
    }
    if (now - this.#sleep.until < lateSoundMs && soundMs > ms * lateSound) {
      const lateMs = Math.min(this.#sleep.ms, soundMs - ms);
      this.#sleep.ms -= lateMs;
      return -lateMs;
    }
    this.#recorded.ms += ms;
    this.#recorded.bytes += bytes;
    return 0;
  }
}
