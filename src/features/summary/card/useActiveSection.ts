import { useEffect, useRef, useState } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { oncePerFrame } from '#ui/geometry/layoutChanges.ts';
import { flashElement } from '../tree/flashElement.ts';
import { anchorOf, nearestSection } from './nearestSection.ts';

/** Time after the last scroll event until scrolling counts as ended. */
const scrollEndMs = 120;
/**
 * On a busy device, two `scroll` events can be further apart than `scrollEndMs`. So wait for `scrollend` if the browser
 * supports it.
 */
const lastScrollEvent = 'onscrollend' in globalThis ? 'scrollend' : 'scroll';

/** Returns the id of the section that is being read, and a function that scrolls to another section. */
export function useActiveSection(
  ids: readonly string[],
): [active: string | undefined, goTo: (id: string) => void] {
  const [active, setActive] = useState(ids[0]);
  // Set while the page scrolls to a chosen section, so that the sections on the way don't become active.
  const isScrolling = useRef(false);
  const list = JSON.stringify(ids);

  useEffect(() => {
    const sections = JSON.parse(list) as string[];
    const read = oncePerFrame(() => {
      if (!isScrolling.current) setActive((marked) => nearestSection(sections, marked) ?? marked);
    });
    const endScrolling = () => {
      isScrolling.current = false;
      read();
    };
    let endTimer: ReturnType<typeof setTimeout> | undefined;
    const onScroll = ({ type }: Event) => {
      if (!isScrolling.current) return read();
      clearTimeout(endTimer);
      if (type === lastScrollEvent) endTimer = setTimeout(endScrolling, scrollEndMs);
    };
    read();
    document.addEventListener('scroll', onScroll, true);
    document.addEventListener('scrollend', onScroll, true);
    window.addEventListener('resize', read);
    return () => {
      read.cancel();
      clearTimeout(endTimer);
      document.removeEventListener('scroll', onScroll, true);
      document.removeEventListener('scrollend', onScroll, true);
      window.removeEventListener('resize', read);
    };
  }, [list]);

  function goTo(id: string): void {
    setActive(id);
    const anchor = anchorOf(id);
    if (!anchor) return;
    isScrolling.current = true;
    const behavior = prefersReducedMotion() ? 'auto' : 'smooth';
    anchor.scrollIntoView({ behavior, block: 'start' });
    flashElement(anchor);
  }
  return [active, goTo];
}
