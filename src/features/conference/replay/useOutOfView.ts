import { type RefObject, useEffect, useState } from 'react';

const defaultTop = 58;

/** Returns how many pixels of the window the header above the page covers. */
function coveredTop(element: HTMLElement): number {
  const top = Number.parseFloat(getComputedStyle(element).scrollMarginTop) - 12;
  return top > 0 ? top : defaultTop;
}

/** Whether the user has scrolled past an element. False for an element that is still below the window. */
export function useOutOfView(element: RefObject<HTMLElement | null>, enabled: boolean): boolean {
  const [isPast, setPast] = useState(false);
  useEffect(() => {
    const observed = element.current;
    if (!enabled || !observed) return undefined;
    const top = coveredTop(observed);
    const observer = new IntersectionObserver(
      // Inside a scrolling container, the element is hidden before it has left the window, so check only its upper
      // edge.
      ([entry]) => setPast(!entry!.isIntersecting && entry!.boundingClientRect.top < top),
      { rootMargin: `${-top}px 0px 0px 0px` },
    );
    observer.observe(observed);
    return () => observer.disconnect();
  }, [element, enabled]);
  return enabled && isPast;
}
