/** Asks whoever closes the page to stay until the work is done, which would be lost with it. */
export async function withUnloadWarning<Result>(work: () => Promise<Result>): Promise<Result> {
  const working = new AbortController();
  warnBeforeUnload(working.signal);
  try {
    return await work();
  } finally {
    working.abort();
  }
}

/** Asks whoever closes the page to stay, where something would be lost with it. What is asked may still save it. */
export function warnBeforeUnload(signal: AbortSignal, wouldLose: () => boolean = () => true): void {
  const ask = (event: BeforeUnloadEvent) => {
    if (!wouldLose()) return;
    event.preventDefault();
    // Older browsers ask only for this.
    event.returnValue = true;
  };
  window.addEventListener('beforeunload', ask, { signal });
}
