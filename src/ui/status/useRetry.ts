import { useOneAtATime } from '#ui/base/useOneAtATime.ts';

/**
 * Returns whether a retry is running, and a function that starts one. Only one retry runs at a time. `onRetry` has to
 * show its own errors.
 */
export function useRetry(onRetry?: () => unknown): [retrying: boolean, retry: () => Promise<void>] {
  const [retrying, run] = useOneAtATime();
  const retry = () =>
    run(async () => {
      try {
        await onRetry?.();
      } catch {
        // Ignore the error, because `onRetry` shows it.
      }
    });
  return [retrying, retry];
}
