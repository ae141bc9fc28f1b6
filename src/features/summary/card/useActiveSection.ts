import { useEffect, useRef, useState } from 'react';
import { clamp } from '#base/clamp.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { oncePerFrame } from '#ui/geometry/layoutChanges.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import { flashElement } from '../tree/flashElement.ts';
import { sectionAnchorId } from './sectionAnchorId.ts';

/** Time after the last scroll event until scrolling counts as ended. */
const scrollEndMs = 120;
/**
 * On a busy device, two `scroll` events can be further apart than `scrollEndMs`. So wait for `scrollend` if the browser
 * supports it.
 */
const lastScrollEvent = 'onscrollend' in globalThis ? 'scrollend' : 'scroll';

const anchorOf = (sectionId: string) => document.getElementById(sectionAnchorId(sectionId));

/** Returns the vertical position to which the page scrolls a section. The nearest section counts as being read. */
function readingLine(anchor: HTMLElement): number {
  const top = scrollParentOf(anchor)?.getBoundingClientRect().top ?? 0;
  return top + Number.parseFloat(getComputedStyle(anchor).scrollMarginTop);
}

/**
 * Returns the section to which the page would have to scroll least. The last sections can't reach the top of the page, so
 * at its end several are equally near. `marked` is then preferred, because the user may have chosen it.
 */
function nearestSection(ids: readonly string[], marked?: string): string | undefined {
  const anchors = ids.flatMap((id) => anchorOf(id) ?? []);
  // If another tab of the page is open, the summary is hidden and no section is being read.
  if (!anchors[0]?.getClientRects().length) return undefined;
  const line = readingLine(anchors[0]);
  const scroller = scrollParentOf(anchors[0]) ?? document.documentElement;
  const { scrollTop, scrollHeight, clientHeight } = scroller;
  const distances = anchors.map((anchor) => {
    const distance = anchor.getBoundingClientRect().top - line;
    return Math.abs(clamp(distance, -scrollTop, scrollHeight - clientHeight - scrollTop));
  });
  const least = Math.min(...distances);
  const nearest = anchors
    .filter((_, index) => distances[index] === least)
    .map(({ dataset }) => dataset.sectionId);
  return nearest.includes(marked) ? marked : nearest[0];
}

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
