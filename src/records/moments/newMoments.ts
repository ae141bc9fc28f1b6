const listeners = new Set<() => void>();

/** Runs the listener whenever the service has a moment that was not made through a list of moments. */
export const onNewMoment = (listener: () => void): void => void listeners.add(listener);

export function announceNewMoment(): void {
  for (const listener of listeners) listener();
}
