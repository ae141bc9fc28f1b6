import { useOneAtATime } from '#ui/base/useOneAtATime.ts';

/** Runs a retry, one at a time, and tells whether one runs. Whoever retries shows a new failure. */
export function useRetry(onRetry?: () => unknown): [retrying: boolean, retry: () => Promise<void>] {
  const [retrying, run] = useOneAtATime();
  const retry = () =>
    run(async () => {
      try {
        await onRetry?.();
      } catch {
        // The view stays as it is.
      }
    });
  return [retrying, retry];
}
