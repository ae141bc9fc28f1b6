import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

const lookEvery = 30_000;

/**
 * Calls back again and again, for whatever a moment on the clock changes. A timer for that moment would stand still
 * while the computer sleeps. Returns what stops it.
 */
export function followClock(look: () => void): () => void {
  const watching = new AbortController();
  const timer = setInterval(look, lookEvery);
  onFocusOrReconnect(look, watching.signal);
  return () => {
    clearInterval(timer);
    watching.abort();
  };
}
