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

/**
 * How long to wait for the mark of the previous work (see `takeTurn`). The mark may be missing because its window was
 * closed or the storage is full.
 */
const patience = 1000;

/**
 * What a window writes to local storage reaches other windows some milliseconds after the lock is released. So each
 * turn (one piece of work under the lock) writes a mark to local storage when it ends. The next turn reads from
 * IndexedDB which mark to expect, and waits until it sees that mark.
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

/** Runs work on data that all windows share. Only one window runs such work at a time. */
export async function withCrossTabLock<Result>(
  name: string,
  work: () => Promise<Result>,
): Promise<Result> {
  let turn: Promise<Result> | undefined;
  const begin = () => (turn = takeTurn(name, work));
  await navigator.locks?.request(`vorlane.${name}`, begin).catch(() => {});
  // A browser that forbids storage has no locks, either. Its windows share no data, so the work needs no lock.
  return turn ?? work();
}
