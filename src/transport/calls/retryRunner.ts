import { abortableDelay, abortError } from '#base/abortable.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

const maxRetries = 4;

/**
 * Runs work that may fail in passing, up to five times with growing waits. Callers share the run; one that failed
 * answers for all until `reset`.
 */
export function createRetryRunner() {
  let control = new AbortController();
  let current: Promise<unknown> | undefined;

  async function attempt<Result>(
    work: () => Promise<Result>,
    signal: AbortSignal,
    retries = 0,
  ): Promise<Result> {
    try {
      const result = await work();
      if (!signal.aborted) return result;
    } catch (failure) {
      if (signal.aborted || retries === maxRetries || !isRetryableError(failure)) throw failure;
      await abortableDelay(1000 * 2 ** retries, signal);
      return attempt(work, signal, retries + 1);
    }
    throw abortError(signal);
  }

  return {
    run<Result>(work: () => Promise<Result>): Promise<Result> {
      if (current) return current as Promise<Result>;
      const run = attempt(work, control.signal);
      current = run;
      const forget = () => {
        if (current === run) current = undefined;
      };
      run.then(forget, () => {});
      return run;
    },
    /** Ends the run with an "AbortError" and forgets it. */
    reset(): void {
      control.abort();
      control = new AbortController();
      current = undefined;
    },
  };
}
