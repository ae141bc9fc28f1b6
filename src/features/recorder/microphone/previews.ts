const listeners = new Set<() => void>();

/** For whoever holds a microphone only to show it: the listener lets go of it. Gives the removal. */
export function onReleaseMicrophonePreviews(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Frees the microphone before a capture opens it. */
export const releaseMicrophonePreviews = (): void => listeners.forEach((listener) => listener());
