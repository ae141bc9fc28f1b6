import { afterUserBlocking } from './userBlocking.ts';

/** Runs the work once the page has nothing else to do, and the user waits for nothing. Returns the cancel function. */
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
