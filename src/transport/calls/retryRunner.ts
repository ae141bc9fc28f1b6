import { backoffDelay } from '#base/backoffDelay.ts';
import { retry } from '#base/retry.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

const maxRetries = 4;

/** Growing waits after failures that may pass; nothing after others, and after the fifth. */
export const retryDelayAfter = (failure: unknown, attempt: number): number | undefined =>
  attempt < maxRetries && isRetryableError(failure) ? backoffDelay(attempt) : undefined;

/**
 * Runs work that may fail in passing, up to five times with growing waits. Callers share the run; one that failed
 * answers for all until `reset`.
 */
export function createRetryRunner() {
  let control = new AbortController();
  let current: Promise<unknown> | undefined;

  return {
    run<Result>(work: () => Promise<Result>): Promise<Result> {
      if (current) return current as Promise<Result>;
      const run = retry(work, retryDelayAfter, control.signal);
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
