import { afterUserBlocking } from './userBlocking.ts';

/**
 * Runs the work once the browser is idle and no request marked with `markUserBlocking` is pending. Returns a function
 * that cancels it.
 */
export function whenIdle(work: () => void): () => void {
  let cancel = afterUserBlocking(() => {
    if (!('requestIdleCallback' in window)) {
      const timer = setTimeout(work, 3000);
      cancel = () => clearTimeout(timer);
      return;
    }
    const request = requestIdleCallback(work, { timeout: 5000 });
    cancel = () => cancelIdleCallback(request);
  });
  return () => cancel();
}

export const untilIdle = (): Promise<void> =>
  new Promise((resolve) => {
    whenIdle(resolve);
  });
