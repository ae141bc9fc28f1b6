import { useCallback, useState } from 'react';
import { columnsWithin } from './columns.ts';

/** How many columns fit into the element that is handed to the first result. None until it is measured. */
export function useColumnCount(): [
  attach: (grid: HTMLElement | null) => (() => void) | undefined,
  count: number,
] {
  const [count, setCount] = useState(0);
  const attach = useCallback((grid: HTMLElement | null) => {
    if (!grid) return undefined;
    const measure = () => setCount(columnsWithin(grid.clientWidth));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(grid);
    return () => observer.disconnect();
  }, []);
  return [attach, count];
}
