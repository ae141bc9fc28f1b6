import { backoffDelay } from '#base/backoffDelay.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import type { Take } from '../take/take.ts';

const firstWaitMs = 2000;
const longestWaitMs = 30_000;

/**
 * Waits before the next attempt. Ends early if the user presses a button or returns to the page, or if the network is
 * back.
 */
export async function untilNextTry({ control }: Take): Promise<void> {
  const waiting = new AbortController();
  const { signal } = waiting;
  const wake = () => waiting.abort();
  const isOver = new Promise((resolve) => signal.addEventListener('abort', resolve));
  control.wake = wake;
  onFocusOrReconnect(() => navigator.onLine && wake(), signal);
  // Without a network, every attempt would fail, so set no timer.
  const timer = navigator.onLine
    ? setTimeout(wake, backoffDelay(control.failures, firstWaitMs, longestWaitMs))
    : undefined;
  control.failures += 1;
  await isOver;
  clearTimeout(timer);
}
