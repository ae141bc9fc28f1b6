/** Those who want to be told of something. With `onFailure`, one of them that fails keeps no other from being told. */
export function createListeners<Told extends unknown[] = []>(
  onFailure?: (failure: unknown) => void,
) {
  const listeners = new Set<(...told: Told) => void>();
  return {
    /** Returns the unsubscribe. */
    add(listener: (...told: Told) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    tell(...told: Told): void {
      for (const listener of listeners) {
        try {
          listener(...told);
        } catch (failure) {
          if (!onFailure) throw failure;
          onFailure(failure);
        }
      }
    },
  };
}
