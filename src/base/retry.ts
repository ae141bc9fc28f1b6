import { abortableDelay, abortError } from './abortable.ts';

/**
 * Repeats the work until it succeeds. After each failure, `delayAfter` returns the milliseconds until the next attempt,
 * or undefined to give up. Attempts count from 0.
 */
export async function retry<Result>(
  work: () => Promise<Result>,
  delayAfter: (failure: unknown, attempt: number) => number | undefined,
  signal?: AbortSignal,
): Promise<Result> {
  for (let attempt = 0; ; attempt += 1) {
    try {
      const result = await work();
      if (!signal?.aborted) return result;
    } catch (failure) {
      const delay = signal?.aborted ? 0 : delayAfter(failure, attempt);
      if (delay === undefined) throw failure;
      await abortableDelay(delay, signal);
      continue;
    }
    throw abortError(signal);
  }
}
