import { setImmediate as others, setTimeout as wait } from 'node:timers/promises';

/** How long a long piece of work goes on before others have their turn. */
export const turnMs = 30;

/** To be asked again and again in the middle of long work: lets others have their turn when it is time. */
export function yieldRegularly() {
  let began = Date.now();
  return async () => {
    if (Date.now() - began < turnMs) return;
    await others();
    began = Date.now();
  };
}

/** Waits for the work, but not longer than the caller would: it goes on without them, and its failure is not theirs. */
export async function waitAWhile(work: Promise<unknown>) {
  const isOver = new AbortController();
  const patience = wait(5000, undefined, { signal: isOver.signal }).catch(() => undefined);
  await Promise.race([work.catch(console.error), patience]).finally(() => isOver.abort());
}
