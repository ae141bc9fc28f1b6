/**
 * Returns a function that runs the work. If the work is already running, its signal is aborted, and the work starts
 * again after it has ended.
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
