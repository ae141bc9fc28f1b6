/**
 * Waits for a lock that all windows share, and returns the function that releases it. Does nothing if the browser has
 * no locks, or refuses them because the site may not store data.
 */
export async function holdLock(name: string): Promise<() => void> {
  const { locks } = navigator;
  if (!locks) return () => {};
  return new Promise((resolve) => {
    const holdLock = () => new Promise<void>((release) => resolve(release));
    locks.request(name, holdLock).catch(() => resolve(() => {}));
  });
}

/** Runs the work if no window holds the lock. Returns undefined if the lock is taken. */
export async function ifFree<Result>(
  name: string,
  work: () => Promise<Result>,
): Promise<{ result: Result } | undefined> {
  const run = async () => ({ result: await work() });
  const { locks } = navigator;
  if (!locks) return run();
  return locks.request(name, { ifAvailable: true }, (lock) => (lock ? run() : undefined));
}

/** Returns the names of the locks that any window holds now. Returns none if the browser refuses locks. */
export async function heldLocks(): Promise<string[]> {
  const { held = [] } = (await navigator.locks?.query().catch(() => undefined)) ?? {};
  return held.map(({ name = '' }) => name);
}
