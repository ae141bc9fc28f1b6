import { useCallback, useState } from 'react';

/** The height that is left on the first screen of a scrolling page below the top of an element; 0 until it is known. */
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
