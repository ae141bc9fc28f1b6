import { backoffDelay } from '#base/backoffDelay.ts';
import { retry } from '#base/retry.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

const maxRetries = 4;

/** Returns the delay before the next attempt. Returns undefined after a permanent error and after the fifth attempt. */
export const retryDelayAfter = (failure: unknown, attempt: number): number | undefined =>
  attempt < maxRetries && isRetryableError(failure) ? backoffDelay(attempt) : undefined;

/**
 * Creates a runner that makes up to five attempts, which simultaneous callers share. After the last failure, `run`
 * throws the same error until `reset` is called.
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
    /** Aborts the current attempts with an "AbortError". The next call of `run` begins anew. */
    reset(): void {
      control.abort();
      control = new AbortController();
      current = undefined;
    },
  };
}
