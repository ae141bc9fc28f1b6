import { abortableDelay } from './abortable.ts';
import { withSoftTimeout } from './withSoftTimeout.ts';

/** The longest time for which a request marked with `markUserBlocking` delays other requests. */
const patienceMs = 2000;

const pending = new Set<Promise<void>>();

/**
 * Waits until the browser has drawn the latest changes. A page in the background draws nothing, so the waiting ends
 * after 100 ms.
 */
const untilDrawn = () =>
  Promise.race([
    abortableDelay(100),
    new Promise<void>((resolve) => {
      requestAnimationFrame(() => setTimeout(resolve));
    }),
  ]);

/** Marks a request that the user is waiting for. Less important requests of the page wait until it has finished. */
export function markUserBlocking(work: Promise<unknown>): void {
  const end = () => void pending.delete(entry);
  const entry = withSoftTimeout(work, patienceMs).then(end, end);
  pending.add(entry);
}

async function untilFree(): Promise<void> {
  // Wait until the page is drawn, because newly rendered components may add requests.
  do {
    await Promise.all(pending);
    await untilDrawn();
  } while (pending.size > 0);
}

/** Runs the work once no request marked with `markUserBlocking` is pending. Returns a function that cancels it. */
export function afterUserBlocking(work: () => void): () => void {
  let isWanted = true;
  void untilFree().then(() => {
    if (isWanted) work();
  });
  return () => {
    isWanted = false;
  };
}
