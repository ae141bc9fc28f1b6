import { clamp } from '#base/clamp.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import { sectionAnchorId } from './sectionAnchorId.ts';

/** Returns the element to which the page scrolls to show a section. */
export const anchorOf = (sectionId: string) => document.getElementById(sectionAnchorId(sectionId));

/** Returns the vertical position to which the page scrolls a section. The nearest section counts as being read. */
function readingLine(anchor: HTMLElement): number {
  const top = scrollParentOf(anchor)?.getBoundingClientRect().top ?? 0;
  return top + Number.parseFloat(getComputedStyle(anchor).scrollMarginTop);
}

/**
 * Returns the section to which the page would have to scroll least. The last sections can't reach the top of the page, so
 * at its end several are equally near. `marked` is then preferred, because the user may have chosen it.
 */
export function nearestSection(ids: readonly string[], marked?: string): string | undefined {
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
