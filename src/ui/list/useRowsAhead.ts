import { useEffect } from 'react';

/** How many rows are made ready before and behind those that are drawn. */
const reach = 16;

/** Does what can be done for the rows that come next while the browser is idle, so that they come in with less work. */
export function useRowsAhead<Item>(
  items: readonly Item[],
  view: { startIndex: number; endIndex: number } | null,
  overscan: number,
  workAhead?: (item: Item) => (() => void)[],
): void {
  const first = (view?.startIndex ?? 0) - overscan;
  const last = (view?.endIndex ?? 0) + overscan;
  useEffect(() => {
    if (!workAhead || !('requestIdleCallback' in window)) return undefined;
    const near = Array.from({ length: reach }, (_, away) => [last + away + 1, first - away - 1]);
    const rows = near.flat().filter((row) => row >= 0 && row < items.length);
    const work = rows.flatMap((row) => workAhead(items[row]!));
    // One piece at a time: nobody knows when the user goes on.
    function goOn(): void {
      work.shift()?.();
      if (work.length > 0) request = requestIdleCallback(goOn);
    }
    let request = requestIdleCallback(goOn);
    return () => cancelIdleCallback(request);
  }, [items, first, last, workAhead]);
}
