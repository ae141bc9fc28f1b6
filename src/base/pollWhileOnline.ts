import { onFocusOrReconnect } from './onFocusOrReconnect.ts';

/**
 * Does the work now, again after each interval, and whenever the user or the network is back, one time after the other.
 * What fails is left to the next time. Returns what ends it.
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
