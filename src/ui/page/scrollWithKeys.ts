import { clamp } from '#base/clamp.ts';
import { scrollRegions } from './scrollRegions.ts';

const ownKeys =
  'input, textarea, select, [contenteditable="true"], [role="dialog"], [role="menu"], [role="listbox"]';
const pressedBySpace = 'button, summary, [role="button"], [role="tab"], audio, video';
/** How far an arrow key scrolls, in pixels. */
const lineHeight = 40;

function canScroll(element: Element): boolean {
  if (element.scrollHeight <= element.clientHeight + 1) return false;
  return ['auto', 'scroll'].includes(getComputedStyle(element).overflowY);
}

/** Returns how far a key scrolls in a view of this height, or undefined for other keys. */
function scrollDistance({ key, shiftKey }: KeyboardEvent, height: number): number | undefined {
  const page = height * 0.875;
  const distances: Record<string, number> = {
    PageDown: page,
    PageUp: -page,
    ' ': shiftKey ? -page : page,
    ArrowDown: lineHeight,
    ArrowUp: -lineHeight,
    Home: -Infinity,
    End: Infinity,
  };
  return distances[key];
}

/** Whether the key scrolls the page. Otherwise, the focused element handles the key. */
export function isScrollKey(event: KeyboardEvent): boolean {
  const target = event.target as Element;
  if (event.altKey || event.ctrlKey || event.metaKey || target.closest(ownKeys)) return false;
  if (event.key === ' ') return !target.closest(pressedBySpace);
  // With Shift, these keys select text.
  return !event.shiftKey && scrollDistance(event, 1) !== undefined;
}

/**
 * Returns the region to scroll if the focus is outside, for example on the whole page. Returns undefined if the browser
 * can scroll by itself.
 */
function regionBeside(target: Element): Element | undefined {
  for (let around: Element | null = target; around; around = around.parentElement) {
    if (canScroll(around)) return undefined;
    const region = [...around.querySelectorAll(scrollRegions)].findLast(canScroll);
    if (region) return region;
  }
  return undefined;
}

/** Lets the keys scroll a page even if the focus is outside the part that scrolls. Browsers do nothing in this case. */
export function scrollWithKeys(): void {
  document.addEventListener('keydown', (event) => {
    if (event.defaultPrevented || !isScrollKey(event)) return;
    const region = regionBeside(event.target as Element);
    if (!region) return;
    event.preventDefault();
    const top = region.scrollTop + scrollDistance(event, region.clientHeight)!;
    region.scrollTo({ top: clamp(top, 0, region.scrollHeight), behavior: 'instant' });
  });
}
