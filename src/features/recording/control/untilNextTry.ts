import { backoffDelay } from '#base/backoffDelay.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import type { Take } from '../take/take.ts';

/** In milliseconds. */
const firstWait = 2000;
const longestWait = 30_000;

/** Waits for a while, or until somebody presses a button, or comes back to the page, or the network does. */
export async function untilNextTry({ control }: Take): Promise<void> {
  const waiting = new AbortController();
  const { signal } = waiting;
  const wake = () => waiting.abort();
  const isOver = new Promise((resolve) => signal.addEventListener('abort', resolve));
  control.wake = wake;
  onFocusOrReconnect(() => navigator.onLine && wake(), signal);
  // Without a network there is nothing to try.
  const timer = navigator.onLine
    ? setTimeout(wake, backoffDelay(control.failures, firstWait, longestWait))
    : undefined;
  control.failures += 1;
  await isOver;
  clearTimeout(timer);
}
