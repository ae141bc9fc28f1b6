import { useEffect } from 'react';

/** Number of rows that are prepared beyond each end of the mounted rows. */
const reach = 16;

/** Prepares the rows next to the mounted ones while the browser is idle, so that mounting them takes less time. */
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
    // Do only one task at a time, because the user may scroll again at any moment.
    function goOn(): void {
      work.shift()?.();
      if (work.length > 0) request = requestIdleCallback(goOn);
    }
    let request = requestIdleCallback(goOn);
    return () => cancelIdleCallback(request);
  }, [items, first, last, workAhead]);
}
