import { useCallback, useRef, useState } from 'react';

/** Runs work, and returns its result. If earlier work is still running, does nothing and returns undefined. */
export type RunAlone = <Result>(work: () => Promise<Result>) => Promise<Result | undefined>;

/**
 * Returns whether work is running, and a function that runs work unless other work is running. `busy` becomes true
 * after `quietMs`, or at once if `quietMs` is undefined.
 */
export function useOneAtATime(quietMs?: number): [busy: boolean, run: RunAlone] {
  const [busy, setBusy] = useState(false);
  const running = useRef(false);
  const run = useCallback<RunAlone>(
    async (work) => {
      if (running.current) return undefined;
      running.current = true;
      let timer: ReturnType<typeof setTimeout> | undefined;
      if (quietMs === undefined) setBusy(true);
      else timer = setTimeout(() => setBusy(true), quietMs);
      try {
        return await work();
      } finally {
        clearTimeout(timer);
        running.current = false;
        setBusy(false);
      }
    },
    [quietMs],
  );
  return [busy, run];
}
