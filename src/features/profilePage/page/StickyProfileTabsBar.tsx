/*
 * Renders an invisible sentinel directly before the tab bar and watches it with an observer. When
 * the sentinel passes the line where the bar sticks, the state changes and the glass is drawn.
 */
import { type ReactNode, useCallback, useState } from 'react';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import './profilePage.css';

/**
 * Keeps the tabs visible while the page scrolls. They get a glass background as soon as there is content behind them.
 */
export function StickyProfileTabsBar({ children }: { children: ReactNode }) {
  const [isStuck, setStuck] = useState(false);
  // The callback must stay the same between renders, or React would detach it and create a new
  // observer each time.
  const watch = useCallback((sentinel: HTMLElement | null) => {
    if (!sentinel) return undefined;
    // Reads the sticky offset from the bar, which must directly follow the sentinel. A `top` of
    // `auto` parses to NaN and becomes 0.
    const offset = parseFloat(getComputedStyle(sentinel.nextElementSibling!).top) || 0;
    const observer = new IntersectionObserver(
      (entries) => {
        const { boundingClientRect, rootBounds } = entries.at(-1)!;
        // The root's bounds already include the margin: with an offset of 12 in a root that starts
        // at 0, a sentinel at 5 counts as stuck.
        setStuck(boundingClientRect.top < (rootBounds?.top ?? 0));
      },
      { root: scrollParentOf(sentinel), rootMargin: `${-offset}px 0px 0px`, threshold: [0, 1] },
    );
    observer.observe(sentinel);
    return () => observer.disconnect();
  }, []);
  return (
    <>
      <div ref={watch} className="vl-profile-tabs__sentinel" aria-hidden />
      <div className="vl-profile-tabs" data-stuck={isStuck || undefined}>
        {isStuck && (
          <GlassSurface
            shape="capsule"
            blur={16}
            refraction={false}
            className="vl-profile-tabs__glass"
            aria-hidden
          />
        )}
        {children}
      </div>
    </>
  );
}
