import { type RefObject, useEffect, useState } from 'react';

const usualTop = 58;

/** How much of the window's top is covered by what stands above the page. */
function coveredTop(element: HTMLElement): number {
  const top = Number.parseFloat(getComputedStyle(element).scrollMarginTop) - 12;
  return top > 0 ? top : usualTop;
}

/** Whether the reader has scrolled past an element: one below the window does not count. */
export function useOutOfView(element: RefObject<HTMLElement | null>, enabled: boolean): boolean {
  const [isPast, setPast] = useState(false);
  useEffect(() => {
    const observed = element.current;
    if (!enabled || !observed) return undefined;
    const top = coveredTop(observed);
    const observer = new IntersectionObserver(
      // Within a frame it may be out of sight before it has left the window.
      ([entry]) => setPast(!entry!.isIntersecting && entry!.boundingClientRect.top < top),
      { rootMargin: `${-top}px 0px 0px 0px` },
    );
    observer.observe(observed);
    return () => observer.disconnect();
  }, [element, enabled]);
  return enabled && isPast;
}
