import { useCallback, useRef, useState } from 'react';

/** Does nothing, and returns nothing, while it still runs something. */
export type RunAlone = <Result>(work: () => Promise<Result>) => Promise<Result | undefined>;

/** For a button that starts work: whether some runs, and what runs it. */
export function useOneAtATime(): [busy: boolean, run: RunAlone] {
  const [busy, setBusy] = useState(false);
  const running = useRef(false);
  const run = useCallback<RunAlone>(async (work) => {
    if (running.current) return undefined;
    running.current = true;
    setBusy(true);
    try {
      return await work();
    } finally {
      running.current = false;
      setBusy(false);
    }
  }, []);
  return [busy, run];
}
