import { onFocusOrReconnect } from './onFocusOrReconnect.ts';

/**
 * Runs the work now, after each interval, and whenever the user or the network comes back. Errors are ignored. Returns
 * a function that stops the polling.
 */
export function pollWhileOnline(work: () => Promise<unknown>, intervalMs: number): () => void {
  let isRunning = false;
  const run = async () => {
    if (isRunning || !navigator.onLine) return;
    isRunning = true;
    await work().catch(() => {});
    isRunning = false;
  };
  const timer = setInterval(run, intervalMs);
  const listening = new AbortController();
  onFocusOrReconnect(run, listening.signal);
  void run();
  return () => {
    clearInterval(timer);
    listening.abort();
  };
}
