import { abortableDelay } from './abortable.ts';
import { randomUuid } from './random.ts';
import { type StoredText, storedText } from './stored.ts';

const arrival = (text: StoredText, value: string, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const look = () => {
      if (text.read() === value) resolve();
    };
    window.addEventListener('storage', look, { signal });
    look();
  });

/** For how long a turn waits for a mark that may be lost: its window was closed, or the device is full. */
const patience = 1000;

/**
 * What a window writes to local storage reaches the others some milliseconds later than the lock. So every turn leaves a
 * mark there when it ends, and the next one, which knows that mark from the database, waits until it sees it.
 */
async function takeTurn<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const mark = storedText(`vorlane.turn.${name}`);
  const turn = randomUuid();
  const waiting = new AbortController();
  const { signal } = waiting;
  const seeLast = async () => {
    const { replaceNewest } = await import('./newestTurn.ts');
    const last = await replaceNewest(name, turn);
    if (last) await arrival(mark, last, signal);
  };
  await Promise.race([seeLast(), abortableDelay(patience, signal)]).catch(() => {});
  waiting.abort();
  try {
    return await work();
  } finally {
    mark.write(turn);
  }
}

/** Work on what all windows share: one of them does it at a time, and the next finds it done. */
export async function withCrossTabLock<Result>(
  name: string,
  work: () => Promise<Result>,
): Promise<Result> {
  let turn: Promise<Result> | undefined;
  const begin = () => (turn = takeTurn(name, work));
  await navigator.locks?.request(`vorlane.${name}`, begin).catch(() => {});
  // A browser that forbids storage gives no turns. Nothing is shared there, either.
  return turn ?? work();
}
