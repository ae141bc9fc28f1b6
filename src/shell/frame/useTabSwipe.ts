import { useState } from 'react';
import { useLocation } from 'react-router';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { navItems } from '#shell/sidebar/classic/navItems.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { SwipeDirection } from '#ui/geometry/horizontalSwipe.ts';
import { useHorizontalSwipe } from '#ui/geometry/useHorizontalSwipe.ts';
import { useTabNavigation } from './tabNavigation.ts';
import './tabSlide.css';

let slides = 0;

const viewTransitionsEnabled = (): boolean =>
  'startViewTransition' in document && !prefersReducedMotion();

/** Changes the page with an animation in which the new page pushes the old one out. */
async function runTabSlide(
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
  // In a background tab, the browser rejects `ready` and skips the animation. The page changes anyway.
  transition.ready.catch(() => {});
  transition.finished.then(finish, finish);
  await transition.updateCallbackDone.catch(() => {});
}

export interface TabSwipe {
  ref: (surface: HTMLElement | null) => void;
  /** Path of the page that is sliding in. */
  slidTo?: string | undefined;
}

/** Lets the user change the main tab by swiping over the element that gets the `ref`. */
export function useTabSwipe(enabled: boolean): TabSwipe {
  const path = useCurrentPath();
  const { search } = useLocation();
  const goToTab = useTabNavigation();
  const [slidTo, setSlidTo] = useState<string>();
  const [shown, setShown] = useState(path);
  if (shown !== path) {
    setShown(path);
    if (slidTo !== path) setSlidTo(undefined);
  }

  const tab = navItems.findIndex(({ to }) => to === path);
  const showsMoment = path === appRoutes.timeline && new URLSearchParams(search).has('id');
  const swipe = (direction: SwipeDirection) => {
    const target = navItems[tab + (direction === 'forward' ? 1 : -1)]?.to;
    if (!target) return;
    if (viewTransitionsEnabled()) setSlidTo(target);
    void runTabSlide(direction, () => goToTab(target, { flushSync: true }));
  };
  return { ref: useHorizontalSwipe(enabled && tab >= 0 && !showsMoment, swipe), slidTo };
}
