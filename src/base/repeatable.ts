/**
 * Returns a function that runs the work. Calls during a run don't start a second one, but the work is repeated once
 * after the run. The promise resolves after the last run.
 */
export function repeatable(work: () => Promise<unknown>): () => Promise<void> {
  let running: Promise<void> | undefined;
  let mustRepeat = false;
  async function run(): Promise<void> {
    try {
      do {
        mustRepeat = false;
        await work();
      } while (mustRepeat);
    } finally {
      running = undefined;
    }
  }
  return () => {
    mustRepeat = running !== undefined;
    running ??= run();
    return running;
  };
}
