import { isDesktopHost } from '#hosts/facts.ts';
import { writeRecorder } from './recorderStore.ts';

const second = 1000;
/** The recorder hands over its sound each second: after so long the device may have slept. */
const sleepMs = 5000;
/** Less than this part of the usual sound is that of the second after a sleep. */
const leastSound = 0.25;
/** More than this part is sound that has waited. */
const lateSound = 1.5;
/** So long after a supposed sleep its sound may still come in, where a busy device was only late. */
const lateSoundMs = 30_000;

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
  /** Told of time that was left out, as nothing was heard in it; below 0 when it was heard after all. */
  onLeftOut?: (ms: number) => void;
  #pausedAt?: number;
  /** Since when the browser lets nothing be heard, and when that was so last. */
  #standsSince?: number;
  #lastStandstill = { from: 0, until: 0 };
  #ticker?: ReturnType<typeof setTimeout>;
  #heardAt = 0;
  /**
   * When something was heard last, on the clock of the device, as the other one stands still while some computers sleep. A
   * pause does not count.
   */
  lastHeardAt = 0;
  /** What came of the recorder so far, in milliseconds and bytes. */
  readonly #heard = { ms: 0, bytes: 0 };
  #slept = { ms: 0, until: -Infinity };

  /** `offsetMs`: what an earlier page has recorded of it. */
  start(offsetMs = 0): void {
    this.startedAt = this.#heardAt = performance.now();
    this.lastHeardAt = Date.now();
    // The sound may have stopped while the recording was being prepared.
    if (this.standsStill) this.#standsSince = this.startedAt;
    this.offsetMs = offsetMs;
    this.refresh();
    this.#countOn();
  }

  /** In milliseconds. Who has something to do each second does it together with the clock, and wakes the page once. */
  get untilNextSecond(): number {
    return second - ((this.recordedMs - this.offsetMs) % second);
  }

  /** Counts each second when it is full, wherever a pause has moved that. In a pause there is nothing to count. */
  #countOn(): void {
    clearTimeout(this.#ticker);
    if (this.startedAt === undefined || this.isPaused || this.standsStill) return;
    this.#ticker = setTimeout(() => {
      if (isClockSeen()) this.refresh();
      else this.#count();
      this.#countOn();
    }, this.untilNextSecond);
  }

  /** In milliseconds, with what an earlier page has recorded. */
  get recordedMs(): number {
    const { startedAt, offsetMs } = this;
    return startedAt === undefined
      ? offsetMs
      : offsetMs + (this.#pausedAt ?? this.#standsSince ?? performance.now()) - startedAt;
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
   * The recorder has handed over what it has heard since the last time. A laptop that was closed has heard nothing, though
   * the clock went on. A page that only stood still gets all of it, at once or a little later.
   */
  hear(bytes: number): void {
    this.lastHeardAt = Date.now();
    // A standstill is left out as a whole at its end.
    if (this.standsStill) return;
    const now = performance.now();
    const ms = now - this.#heardAt;
    this.#heardAt = now;
    const soundMs = bytes / (this.#heard.bytes / this.#heard.ms);
    if (ms > sleepMs && soundMs < ms * leastSound) {
      this.#slept = { ms: ms - second, until: now };
      this.#leaveOut(ms - second);
      return;
    }
    if (now - this.#slept.until < lateSoundMs && soundMs > ms * lateSound) {
      const lateMs = Math.min(this.#slept.ms, soundMs - ms);
      this.#slept.ms -= lateMs;
      this.#leaveOut(-lateMs);
      return;
    }
    this.#heard.ms += ms;
    this.#heard.bytes += bytes;
  }

  get standsStill(): boolean {
    return this.#standsSince !== undefined;
  }

  /** From now on nothing is heard, though nobody has paused. */
  stand(): void {
    if (this.isPaused) return;
    this.#standsSince ??= performance.now();
    if (this.startedAt !== undefined) this.refresh();
  }

  /** Something is heard again. */
  goOn(): void {
    if (this.#standsSince === undefined) return;
    const until = performance.now();
    const ms = until - this.#standsSince;
    this.#lastStandstill = { from: this.#standsSince, until };
    this.#standsSince = undefined;
    this.#heardAt += ms;
    this.#leaveOut(ms);
    this.#countOn();
  }

  /** Whether nothing could be heard at that time, on the clock of `performance.now()`. */
  stoodStillAt(time: number): boolean {
    const { from, until } = this.#lastStandstill;
    return time > (this.#standsSince ?? Infinity) || (time > from && time < until);
  }

  /** Shows how long has been recorded. */
  refresh(): void {
    this.#count();
    const elapsed = Math.floor(Math.max(0, this.offsetMs) / second + this.elapsedSeconds);
    writeRecorder({ elapsed });
  }

  get isPaused(): boolean {
    return this.#pausedAt !== undefined;
  }

  pause(): void {
    this.goOn();
    this.#pausedAt = performance.now();
    this.refresh();
  }

  resume(): void {
    if (this.startedAt !== undefined && this.#pausedAt !== undefined)
      this.startedAt += performance.now() - this.#pausedAt;
    this.#pausedAt = undefined;
    this.#heardAt = performance.now();
    this.lastHeardAt = Date.now();
    this.#countOn();
  }

  /** The time shown stays: it is the length of what is being saved. */
  stop(): void {
    this.goOn();
    this.refresh();
    this.end();
  }

  /** Counts no more, and shows nothing. */
  end(): void {
    clearTimeout(this.#ticker);
    this.startedAt = undefined;
  }
}
