import { setImmediate as handleRequests, setTimeout as wait } from 'node:timers/promises';

/** How long a task may run before the service handles other requests. */
export const turnMs = 30;

/** Returns a function that long tasks call after each step. It regularly lets the service handle other requests. */
export function yieldRegularly() {
  let began = Date.now();
  return async () => {
    if (Date.now() - began < turnMs) return;
    await handleRequests();
    began = Date.now();
  };
}

/** Waits for the work, but at most five seconds. The work then continues, and its errors are only logged. */
export async function waitAWhile(work: Promise<unknown>) {
  const isOver = new AbortController();
  const patience = wait(5000, undefined, { signal: isOver.signal }).catch(() => undefined);
  await Promise.race([work.catch(console.error), patience]).finally(() => isOver.abort());
}
