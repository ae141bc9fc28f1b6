import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { SwipeDirection } from '#ui/geometry/horizontalSwipe.ts';
import './tabSlide.css';

let slides = 0;

export const viewTransitionsEnabled = (): boolean =>
  'startViewTransition' in document && !prefersReducedMotion();

/** Lets the page that the change shows push the present one out, where the browser can. */
export async function runTabSlide(
  direction: SwipeDirection,
  change: () => Promise<void> | void,
): Promise<void> {
  if (!viewTransitionsEnabled()) return change();
  const slide = ++slides;
  const { dataset } = document.documentElement;
  dataset.tabPageSlide = direction;
  const transition = document.startViewTransition(change);
  const finish = () => {
    if (slide === slides) delete dataset.tabPageSlide;
  };
  // A page in the background refuses to slide, but changes all the same.
  transition.ready.catch(() => {});
  transition.finished.then(finish, finish);
  await transition.updateCallbackDone.catch(() => {});
}
