const listeners = new Set<() => Promise<unknown>>();

/** Runs whenever the user signs out, while the service still knows them. */
export function beforeSignOut(listener: () => Promise<unknown>): void {
  listeners.add(listener);
}

/** Begins all of it at once, and settles when it is done or has failed. */
export const takeLeave = () => Promise.allSettled([...listeners].map((listener) => listener()));
