import { useCallback, useState } from 'react';

/**
 * Returns the height between the top of an element and the bottom of the first screen, that is, before the user
 * scrolls. The height is 0 until it has been measured.
 */
export function useRoomOnFirstScreen(): [
  attach: (element: HTMLElement | null) => (() => void) | undefined,
  height: number,
] {
  const [height, setHeight] = useState(0);
  const attach = useCallback((element: HTMLElement | null) => {
    const region = element?.closest('[data-scroll-region]');
    if (!region) return undefined;
    const measure = () => {
      const { top } = element!.getBoundingClientRect();
      const screen = region.getBoundingClientRect();
      setHeight(screen.bottom - region.scrollTop - top);
    };
    const observer = new ResizeObserver(measure);
    observer.observe(region);
    return () => observer.disconnect();
  }, []);
  return [attach, height];
}
