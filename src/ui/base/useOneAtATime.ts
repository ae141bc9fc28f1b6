import { useCallback, useRef, useState } from 'react';

/** Does nothing, and returns nothing, while it still runs something. */
export type RunAlone = <Result>(work: () => Promise<Result>) => Promise<Result | undefined>;

/**
 * For a button that starts work: whether some runs, and what runs it. Where drawing the page would hold up the work, it
 * is told only of what takes longer than `quietMs`.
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
