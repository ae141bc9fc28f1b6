import { useEffect } from 'react';

/** How many rows before and behind the view are made ready. */
const reach = 16;

/** Does what can be done for the rows beside the view while the browser is idle, so that they come in with less work. */
export function useRowsAhead<Item>(
  items: readonly Item[],
  view: { startIndex: number; endIndex: number } | null,
  workAhead?: (item: Item) => (() => void)[],
): void {
  const { startIndex: first, endIndex: last } = view ?? { startIndex: 0, endIndex: 0 };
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
