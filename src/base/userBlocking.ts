import { abortableDelay } from './abortable.ts';
import { withSoftTimeout } from './withSoftTimeout.ts';

/** Whoever has waited for so long sees at least the rest of the page. */
const patienceMs = 2000;

const pending = new Set<Promise<void>>();

/** Once what has changed is drawn. A page in the background draws nothing. */
const untilDrawn = () =>
  Promise.race([
    abortableDelay(100),
    new Promise<void>((resolve) => {
      requestAnimationFrame(() => setTimeout(resolve));
    }),
  ]);

/** What the user has come for. Until it is there, the rest of the page leaves it the way. */
export function markUserBlocking(work: Promise<unknown>): void {
  const end = () => void pending.delete(entry);
  const entry = withSoftTimeout(work, patienceMs).then(end, end);
  pending.add(entry);
}

async function untilFree(): Promise<void> {
  // The parts of a page begin in any order, so all of them are drawn first.
  do {
    await Promise.all(pending);
    await untilDrawn();
  } while (pending.size > 0);
}

/** Runs the work once the user waits for nothing. Returns the cancel function. */
export function afterUserBlocking(work: () => void): () => void {
  let isWanted = true;
  void untilFree().then(() => {
    if (isWanted) work();
  });
  return () => {
    isWanted = false;
  };
}
