import { createListeners } from '#base/listeners.ts';

/** Identifies one session of one user. Each sign-in, sign-out and change of account begins a new generation. */
export type SessionGeneration = number & { readonly session: unique symbol };

let current = 1 as SessionGeneration;
const resets = createListeners((failure) =>
  console.error('[session] a listener of the reset failed', failure),
);

export const currentSessionGeneration = (): SessionGeneration => current;

export const isCurrentSessionGeneration = (generation: SessionGeneration): boolean =>
  generation === current;

/**
 * Calls the listener at every reset of the session, before the generation changes. Returns a function that removes the
 * listener.
 */
export const onSessionReset = resets.add;

/**
 * Ends the current session. Stores with the user's data clear themselves, and results that arrive later are ignored.
 */
export function resetSession(): void {
  resets.tell();
  current = (current + 1) as SessionGeneration;
}

/** Returns a function that tells whether the session is still the same. Call this before asynchronous work. */
export function sessionGuard(): () => boolean {
  const generation = current;
  return () => isCurrentSessionGeneration(generation);
}
