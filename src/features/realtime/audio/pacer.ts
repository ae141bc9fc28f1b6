/** What came of one attempt to send: only "sent" may be followed by the next at once, and "blocked" is tried again soon. */
export type SendOutcome = 'sent' | 'blocked' | 'inactive' | 'empty';

export interface PacedWork {
  /** Between two steps in the long run, in milliseconds. */
  interval: number;
  /** How many steps may follow each other at once. */
  burst: number;
  step(): SendOutcome;
  isPending(): boolean;
}

/** Catches up with a backlog faster than it grows, without flooding whoever takes it. */
export class AudioSendPacer {
  #tokens = 1;
  #refilledAt = performance.now();
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #work: PacedWork;

  constructor(work: PacedWork) {
    this.#work = work;
  }

  wake(): void {
    this.cancel();
    this.#pump();
  }

  cancel(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  reset(): void {
    this.cancel();
    this.#tokens = 1;
    this.#refilledAt = performance.now();
  }

  #pump(): void {
    const { interval, burst, step, isPending } = this.#work;
    const now = performance.now();
    this.#tokens = Math.min(burst, this.#tokens + (now - this.#refilledAt) / interval);
    this.#refilledAt = now;
    while (this.#tokens >= 1) {
      const outcome = step();
      if (outcome === 'blocked') this.#schedule(interval);
      if (outcome !== 'sent') return;
      this.#tokens -= 1;
    }
    if (isPending()) this.#schedule(Math.ceil((1 - this.#tokens) * interval));
  }

  #schedule(delay: number): void {
    this.#timer ??= setTimeout(() => {
      this.#timer = undefined;
      this.#pump();
    }, delay);
  }
}
