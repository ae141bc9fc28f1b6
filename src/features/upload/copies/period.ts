import { onSessionReset } from '#transport/session/generation.ts';

/**
 * Time during which one user is signed in. Everything that this page does for the user's recordings belongs to a
 * period, and stops at its end.
 */
class Period {
  constructor(readonly ownerId?: number) {}
  /** Aborted when the period ends. */
  readonly end = new AbortController();
  /** Recordings that are being deleted. */
  readonly discarding = new Set<string>();
}

let current = new Period();

export const currentPeriod = (): Period => current;

/**
 * Returns a function that tells whether the same user is still signed in. Call that function after asynchronous work.
 */
export function periodGuard(): () => boolean {
  const taken = current;
  return () => taken === current;
}

/**
 * Creates a state that begins anew in each period. The returned function returns the state of the current period. Late
 * work of an earlier period must use the state that it got before, so that it doesn't change the current one.
 */
export function periodState<State>(create: (end: AbortSignal) => State): () => State {
  const states = new WeakMap<Period, State>();
  return () => {
    const state = states.get(current) ?? create(current.end.signal);
    states.set(current, state);
    return state;
  };
}

/** Starts a new period if another user has signed in. */
export function beginPeriod(ownerId: number): Period {
  if (current.ownerId !== ownerId) replacePeriod(new Period(ownerId));
  return current;
}

function replacePeriod(next: Period): void {
  const { end } = current;
  current = next;
  end.abort();
}

/** Stops all uploads after a sign-out. Stored recordings stay until the next sign-in. */
export function endPeriod(): void {
  if (current.ownerId !== undefined) replacePeriod(new Period());
}

onSessionReset(endPeriod);
