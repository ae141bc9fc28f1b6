import { createListeners } from '#base/listeners.ts';

/** Stands for the signed-in session of one moment. A sign-in, sign-out or account switch makes it stale for ever. */
export type SessionGeneration = number & { readonly session: unique symbol };

let current = 1 as SessionGeneration;
const resets = createListeners((failure) =>
  console.error('[session] a listener of the reset failed', failure),
);

export const currentSessionGeneration = (): SessionGeneration => current;

export const isCurrentSessionGeneration = (generation: SessionGeneration): boolean =>
  generation === current;

/** Runs the listener at every session reset, while the old generation is still current. Returns the unsubscribe. */
export const onSessionReset = resets.add;

/** Ends the current session: everything that holds its data clears itself, and its late results are void. */
export function resetSession(): void {
  resets.tell();
  current = (current + 1) as SessionGeneration;
}

/** Taken before asynchronous work; tells afterwards whether the session that asked for it still stands. */
export function sessionGuard(): () => boolean {
  const generation = current;
  return () => isCurrentSessionGeneration(generation);
}
