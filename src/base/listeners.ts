/**
 * Returns a list of listeners. With `onFailure`, an error in one listener doesn't keep the others from being called.
 */
export function createListeners<Told extends unknown[] = []>(
  onFailure?: (failure: unknown) => void,
) {
  const listeners = new Set<(...details: Told) => void>();
  return {
    /** Returns a function that removes the listener. */
    add(listener: (...details: Told) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    tell(...details: Told): void {
      for (const listener of listeners) {
        try {
          listener(...details);
        } catch (failure) {
          if (!onFailure) throw failure;
          onFailure(failure);
        }
      }
    },
  };
}
