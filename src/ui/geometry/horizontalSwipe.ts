import { isPageBusy } from '#ui/environment/isPageBusy.ts';

export type SwipeDirection = 'forward' | 'back';

/** The shortest distance of a swipe in pixels, and its longest time. */
const shortestSwipe = 64;
const longestTimeMs = 700;
/** Swipes that begin this close to the edge of the screen, in pixels, are gestures of the system. */
const screenEdge = 24;
/** A finger that has moved this many pixels, and more vertically than horizontally, is scrolling. */
const scrollStart = 12;

const ownGestures =
  'input, textarea, select, [role="slider"], [contenteditable]:not([contenteditable="false"])';

function movesByItself(element: Element): boolean {
  const { touchAction, overflowX } = getComputedStyle(element);
  if (touchAction === 'none' || touchAction.includes('pan-y')) return true;
  return element.scrollWidth > element.clientWidth && /auto|scroll/.test(overflowX);
}

function takesSwipes(target: Element, surface: Element): boolean {
  if (target.closest(ownGestures)) return true;
  for (let inside: Element | null = target; inside && inside !== surface;) {
    if (movesByItself(inside)) return true;
    inside = inside.parentElement;
  }
  return false;
}

/**
 * Calls `report` after each horizontal swipe with one finger. A swipe to the left means forward. Returns a function
 * that stops this.
 */
export function followHorizontalSwipes(
  surface: HTMLElement,
  report: (direction: SwipeDirection) => void,
): () => void {
  let start: { x: number; y: number; time: number } | undefined;

  function begin({ touches, target, timeStamp: time }: TouchEvent) {
    start = undefined;
    const [{ clientX: x, clientY: y }] = touches as unknown as [Touch];
    const atEdge = x < screenEdge || x > window.innerWidth - screenEdge;
    if (touches.length > 1 || atEdge || isPageBusy() || takesSwipes(target as Element, surface))
      return;
    start = { x, y, time };
  }

  function move({ touches }: TouchEvent) {
    if (!start) return;
    const [{ clientX, clientY }] = touches as unknown as [Touch];
    const down = Math.abs(clientY - start.y);
    const scrolls = down > scrollStart && down >= Math.abs(clientX - start.x);
    if (touches.length > 1 || scrolls) start = undefined;
  }

  function end({ touches, changedTouches, timeStamp }: TouchEvent) {
    const from = start;
    start = undefined;
    if (!from || touches.length > 0 || changedTouches.length > 1 || isPageBusy()) return;
    const across = changedTouches[0]!.clientX - from.x;
    const down = changedTouches[0]!.clientY - from.y;
    if (timeStamp - from.time > longestTimeMs) return;
    if (Math.abs(across) < Math.max(shortestSwipe, 1.5 * Math.abs(down))) return;
    report(across < 0 ? 'forward' : 'back');
  }

  const listening = new AbortController();
  const options = { passive: true, signal: listening.signal };
  surface.addEventListener('touchstart', begin, options);
  surface.addEventListener('touchmove', move, options);
  surface.addEventListener('touchend', end, options);
  surface.addEventListener('touchcancel', () => (start = undefined), options);
  return () => listening.abort();
}
