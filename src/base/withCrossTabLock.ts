import { abortableDelay } from './abortable.ts';
import { replaceNewest } from './newestTurn.ts';
import { randomUuid } from './random.ts';
import { type StoredText, storedText } from './stored.ts';

/** Waits until this window can read the value that another window has written. */
const untilWritten = (text: StoredText, value: string, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const resolveIfWritten = () => {
      if (text.read() === value) resolve();
    };
    window.addEventListener('storage', resolveIfWritten, { signal });
    resolveIfWritten();
  });

/**
 * How long to wait for the mark of the previous turn. The mark is missing if the window was closed or the storage is
 * full.
 */
const longestMarkWaitMs = 1000;

/**
 * Runs the work after the changes of the previous turn have arrived in this window. Local storage reaches other windows
 * with a delay, so each turn ends by writing a mark there, and the next turn waits for that mark.
 */
async function takeTurn<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const mark = storedText(`vorlane.turn.${name}`);
  const turn = randomUuid();
  const waiting = new AbortController();
  const { signal } = waiting;
  const untilPreviousMark = async () => {
    const previousTurn = await replaceNewest(name, turn);
    if (previousTurn) await untilWritten(mark, previousTurn, signal);
  };
  await Promise.race([untilPreviousMark(), abortableDelay(longestMarkWaitMs, signal)]).catch(
    () => {},
  );
  waiting.abort();
  try {
    return await work();
  } finally {
    mark.write(turn);
  }
}

/**
 * How long to wait for another window, which may be suspended and never finish. Longer than a renewal of the tokens over
 * a bad connection.
 */
const longestLockWaitMs = 35_000;

/** Runs work on data that all windows share. Only one window runs such work at a time, unless it takes very long. */
export async function withCrossTabLock<Result>(
  name: string,
  work: () => Promise<Result>,
): Promise<Result> {
  let turn: Promise<Result> | undefined;
  const begin = () => {
    turn = takeTurn(name, work);
    return turn;
  };
  const request = (options: LockOptions) =>
    navigator.locks?.request(`vorlane.${name}`, options, begin).catch(() => {});
  const signal = AbortSignal.timeout(longestLockWaitMs);
  await request({ signal });
  // Take the lock away from a suspended window. Otherwise each later request would wait as long.
  if (!turn && signal.aborted) await request({ steal: true });
  // Without the lock, run the work nevertheless. Some browsers have no locks, and others refuse them if the user forbids
  // storage. Without storage, windows share no data.
  return turn ?? begin();
}
