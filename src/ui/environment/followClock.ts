import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

const intervalMs = 30_000;

/** Calls `look` regularly, for content that depends on the time of day. Returns a function that ends the calls. */
export function followClock(look: () => void): () => void {
  const watching = new AbortController();
  const timer = setInterval(look, intervalMs);
  onFocusOrReconnect(look, watching.signal);
  return () => {
    clearInterval(timer);
    watching.abort();
  };
}
