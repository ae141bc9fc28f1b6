import { oncePerFrame, onSizeChange } from './layoutChanges.ts';
import { choosePopoverSide, shiftInside, type HorizontalBounds } from './popoverPlacement.ts';

export interface AnchoredPopoverOptions {
  /** The distance from the anchor and from the edges of the page, in pixels. */
  gap: number;
  /** Shows the panel above everything else, if the browser supports popovers. */
  floating: boolean;
  /** Keeps the panel inside the elements that would clip it, not only inside the window. */
  ancestorBounds: boolean;
}

/** Keeps a panel beside its anchor until the returned function is called. */
export function anchorPopover(
  anchor: HTMLElement,
  panel: HTMLElement,
  { gap, floating: requestedFloating, ancestorBounds }: AnchoredPopoverOptions,
): () => void {
  const page = document.documentElement;
  const floating = requestedFloating && 'showPopover' in panel;
  const { maxWidth: ownMaxWidth, maxHeight: ownMaxHeight } = panel.style;
  panel.style.maxWidth = '';
  panel.style.maxHeight = '';
  const { maxWidth: sheetMaxWidth, maxHeight: sheetMaxHeight } = getComputedStyle(panel);

  if (floating) {
    panel.popover = 'manual';
    panel.showPopover();
  }
  panel.dataset.anchoredPopover = floating ? 'floating' : 'inline';

  function placePanel() {
    // Measuring the panel at its full height resets its scroll position, so the position is restored at the end.
    const { scrollTop } = panel;
    const bounds =
      floating && !ancestorBounds ? { left: 0, right: page.clientWidth } : clippingBounds(panel);
    const room = Math.max(0, bounds.right - bounds.left - 2 * gap);
    panel.style.maxWidth = atMost(room, sheetMaxWidth);
    panel.style.maxHeight = ownMaxHeight;
    panel.style.removeProperty('--vl-popover-height');

    const at = anchor.getBoundingClientRect();
    panel.style.setProperty('--vl-popover-anchor-width', `${at.width}px`);
    const side = choosePopoverSide(at, panel.offsetHeight, page.clientHeight, gap);
    const below = side === 'bottom';
    panel.dataset.side = side;
    if (floating) {
      const space = below ? page.clientHeight - at.bottom : at.top;
      const height = Math.max(0, space - 2 * gap);
      panel.style.maxHeight = atMost(height, sheetMaxHeight);
      panel.style.setProperty('--vl-popover-height', `${height}px`);
    }
    Object.assign(panel.style, floating ? placeInWindow(at, below, gap) : placeInline(below, gap));
    panel.style.translate = '0px';
    panel.style.translate = `${shiftInside(panel.getBoundingClientRect(), bounds, gap)}px`;
    panel.scrollTop = scrollTop;
  }

  const placeSoon = oncePerFrame(placePanel);
  const onScroll = ({ target }: Event) => {
    if (!panel.contains(target as Node)) placeSoon();
  };

  placePanel();
  const stopSizes = onSizeChange([anchor, panel], placeSoon);
  document.addEventListener('scroll', onScroll, true);
  return () => {
    placeSoon.cancel();
    stopSizes();
    document.removeEventListener('scroll', onScroll, true);
    if (floating && panel.isConnected) panel.hidePopover();
    panel.popover = null;
    delete panel.dataset.anchoredPopover;
    panel.style.maxWidth = ownMaxWidth;
    panel.style.maxHeight = ownMaxHeight;
    panel.style.removeProperty('--vl-popover-anchor-width');
    panel.style.removeProperty('--vl-popover-height');
  };
}

/** Returns the styles of a panel that is placed relative to the window. */
function placeInWindow(anchor: DOMRect, below: boolean, gap: number) {
  const { clientWidth, clientHeight } = document.documentElement;
  return {
    position: 'fixed',
    left: 'auto',
    right: `${clientWidth - anchor.right}px`,
    top: below ? `${anchor.bottom + gap}px` : 'auto',
    bottom: below ? 'auto' : `${clientHeight - anchor.top + gap}px`,
  };
}

/** Returns the styles of a panel that is placed relative to the element around it. */
function placeInline(below: boolean, gap: number) {
  const offset = `calc(100% + ${gap}px)`;
  return { top: below ? offset : 'auto', bottom: below ? 'auto' : offset };
}

const atMost = (pixels: number, sheetValue: string) =>
  sheetValue === 'none' ? `${pixels}px` : `min(${sheetValue}, ${pixels}px)`;

/** Returns the horizontal range in which the surrounding elements don't clip the panel. */
function clippingBounds(panel: HTMLElement): HorizontalBounds {
  let left = 0;
  let right = document.documentElement.clientWidth;
  for (let around = panel.parentElement; around; around = around.parentElement) {
    if (getComputedStyle(around).overflowX === 'visible') continue;
    const inner = around.getBoundingClientRect().left + around.clientLeft;
    left = Math.max(left, inner);
    right = Math.min(right, inner + around.clientWidth);
  }
  return { left, right };
}
