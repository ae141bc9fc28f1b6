import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';

const lookEvery = 30_000;

/** Calls `look` regularly, for content that depends on the time of day. Returns a function that ends the calls. */
export function followClock(look: () => void): () => void {
  const watching = new AbortController();
  const timer = setInterval(look, lookEvery);
  onFocusOrReconnect(look, watching.signal);
  return () => {
    clearInterval(timer);
    watching.abort();
  };
}
