/** Takes a lock that all windows share, and returns its release. A browser without locks has none to give. */
export async function holdLock(name: string): Promise<() => void> {
  const { locks } = navigator;
  if (!locks) return () => {};
  return new Promise((resolve, reject) => {
    const held = () => new Promise<void>((release) => resolve(release));
    locks.request(name, held).catch(reject);
  });
}

/** Does the work if nobody else holds the lock, and tells whether it did. */
export async function ifFree<Result>(
  name: string,
  work: () => Promise<Result>,
): Promise<{ result: Result } | undefined> {
  const run = async () => ({ result: await work() });
  const { locks } = navigator;
  if (!locks) return run();
  return locks.request(name, { ifAvailable: true }, (lock) => (lock ? run() : undefined));
}

/** The names of the locks that any window holds right now. */
export async function heldLocks(): Promise<string[]> {
  const { held = [] } = (await navigator.locks?.query()) ?? {};
  return held.map(({ name = '' }) => name);
}
