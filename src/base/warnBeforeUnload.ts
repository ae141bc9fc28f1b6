/** Runs work that would be lost with the page. While it runs, the browser asks before it closes the page. */
export async function withUnloadWarning<Result>(work: () => Promise<Result>): Promise<Result> {
  const working = new AbortController();
  warnBeforeUnload(working.signal);
  try {
    return await work();
  } finally {
    working.abort();
  }
}

/**
 * Lets the browser ask before it closes the page, as long as `wouldLose` returns true. `wouldLose` may also save what
 * would be lost.
 */
export function warnBeforeUnload(signal: AbortSignal, wouldLose: () => boolean = () => true): void {
  const ask = (event: BeforeUnloadEvent) => {
    if (!wouldLose()) return;
    event.preventDefault();
    // Older browsers ask only if `returnValue` is set.
    event.returnValue = true;
  };
  window.addEventListener('beforeunload', ask, { signal });
}
