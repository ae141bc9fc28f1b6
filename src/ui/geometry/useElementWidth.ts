import { useCallback, useState } from 'react';

/**
 * Returns a `ref` callback and the current width of the element that has this `ref`. The width is 0 before there is an
 * element.
 */
export function useElementWidth(): [
  attach: (element: HTMLElement | null) => (() => void) | undefined,
  width: number,
] {
  const [width, setWidth] = useState(0);
  const attach = useCallback((element: HTMLElement | null) => {
    if (!element) return undefined;
    setWidth(element.clientWidth);
    const observer = new ResizeObserver(([entry]) => setWidth(entry!.contentRect.width));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [attach, width];
}
