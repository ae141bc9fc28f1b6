import { useCallback, useSyncExternalStore } from 'react';
import { onReturn } from './onReturn.ts';

const lookEvery = 30_000;

function followClock(look: () => void): () => void {
  const watching = new AbortController();
  const timer = setInterval(look, lookEvery);
  onReturn(look, watching.signal);
  return () => {
    clearInterval(timer);
    watching.abort();
  };
}

/** Whether a time is over, told also to whoever has the page open when it comes. */
export const useIsPast = (time = ''): boolean =>
  useSyncExternalStore(
    followClock,
    useCallback(() => Date.parse(time) <= Date.now(), [time]),
  );
