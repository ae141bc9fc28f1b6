/**
 * The result of one step. After "sent", the next step may follow at once. After "blocked", the step is tried again
 * soon.
 */
export type SendOutcome = 'sent' | 'blocked' | 'inactive' | 'empty';

export interface PacedWork {
  /** The average time between two steps. */
  intervalMs: number;
  /** How many steps may follow each other without a delay. */
  burst: number;
  step(): SendOutcome;
  isPending(): boolean;
}

/** Sends a backlog faster than it grows, but slowly enough for the receiver. */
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
    const { intervalMs, burst, step, isPending } = this.#work;
    const now = performance.now();
    this.#tokens = Math.min(burst, this.#tokens + (now - this.#refilledAt) / intervalMs);
    this.#refilledAt = now;
    while (this.#tokens >= 1) {
      const outcome = step();
      if (outcome === 'blocked') this.#schedule(intervalMs);
      if (outcome !== 'sent') return;
      this.#tokens -= 1;
    }
    if (isPending()) this.#schedule(Math.ceil((1 - this.#tokens) * intervalMs));
  }

  #schedule(delay: number): void {
    this.#timer ??= setTimeout(() => {
      this.#timer = undefined;
      this.#pump();
    }, delay);
  }
}
