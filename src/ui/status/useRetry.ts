import { useRef, useState } from 'react';

/** Runs a retry, one at a time, and tells whether one runs. Whoever retries shows a new failure. */
export function useRetry(onRetry?: () => unknown): [retrying: boolean, retry: () => Promise<void>] {
  const [retrying, setRetrying] = useState(false);
  const running = useRef(false);

  async function retry() {
    if (running.current) return;
    running.current = true;
    setRetrying(true);
    try {
      await onRetry?.();
    } catch {
      // The view stays as it is.
    } finally {
      running.current = false;
      setRetrying(false);
    }
  }
  return [retrying, retry];
}
