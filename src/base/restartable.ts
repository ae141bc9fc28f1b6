/**
 * Returns a function that runs the work, but never twice at once. A call during a run aborts the signal of that run, and
 * the work runs again afterwards. Errors are ignored.
 */
export function restartable(work: (signal: AbortSignal) => Promise<unknown>): () => void {
  let running: AbortController | undefined;
  async function run(): Promise<void> {
    const mine = new AbortController();
    running = mine;
    await work(mine.signal).catch(() => {});
    running = undefined;
    if (mine.signal.aborted) await run();
  }
  return () => {
    if (running) running.abort();
    else void run();
  };
}
