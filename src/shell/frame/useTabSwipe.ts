import { useState } from 'react';
import { useLocation } from 'react-router';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTabNavigation } from './tabNavigation.ts';
import { viewTransitionsEnabled, runTabSlide } from './tabSlide.ts';
import { navItems } from '#shell/sidebar/classic/navItems.ts';
import type { SwipeDirection } from '#ui/geometry/horizontalSwipe.ts';
import { useHorizontalSwipe } from '#ui/geometry/useHorizontalSwipe.ts';

export interface TabSwipe {
  ref: (surface: HTMLElement | null) => void;
  /** The path that is sliding in. */
  slidTo?: string | undefined;
}

/** Changes between the main tabs by a swipe over the bound element. */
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
