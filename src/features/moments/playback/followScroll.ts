import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';

interface Span {
  top: number;
  bottom: number;
}

/** Whether the target is too close to the edge of the view, or outside it. */
export function needsFollowScroll(target: Span, view: Span, topInset = 0): boolean {
  const top = view.top + Math.max(0, topInset);
  const height = view.bottom - top;
  if (height <= 0) return false;
  return target.top < top + height * 0.16 || target.bottom > top + height * 0.78;
}

interface FollowedView {
  scrollTop: number;
  top: number;
  height: number;
}

/** Returns the scroll offset that puts the target into the upper third of the view. */
export function followScrollTop(
  { scrollTop, top, height }: FollowedView,
  targetTop: number,
  topInset = 0,
): number {
  const inset = Math.max(0, topInset);
  const usable = Math.max(0, height - inset);
  return Math.max(0, scrollTop + (targetTop - top) - (inset + 0.28 * usable));
}

/** Scrolls to the element if it is near the edge of the view, or if `force` is set. Returns whether it scrolled. */
export function followScrollTo(element: HTMLElement, force: boolean): boolean {
  if (element.getClientRects().length === 0) return false;
  const container = scrollParentOf(element);
  const view = container?.getBoundingClientRect() ?? { top: 0, bottom: window.innerHeight };
  const target = element.getBoundingClientRect();
  if (!force && !needsFollowScroll(target, view)) return false;
  const before = {
    scrollTop: container?.scrollTop ?? window.scrollY,
    top: view.top,
    height: container?.clientHeight ?? window.innerHeight,
  };
  (container ?? window).scrollTo({
    top: followScrollTop(before, target.top),
    behavior: prefersReducedMotion() ? 'instant' : 'smooth',
  });
  return true;
}
