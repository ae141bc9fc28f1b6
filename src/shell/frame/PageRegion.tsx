import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { Outlet, useNavigationType } from 'react-router';
import { useCurrentPath } from '#routing/navigation.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { cn } from '#ui/base/cn.ts';
import { layers } from '#ui/environment/focusOn.ts';
import type { LayoutMode } from '../layout/layoutMode.ts';
import type { TabSwipe } from './useTabSwipe.ts';

interface PageRegionProps {
  mode?: LayoutMode;
  swipe?: TabSwipe;
  className?: string;
}

export function PageRegion({ mode, swipe, className }: PageRegionProps) {
  const path = useCurrentPath();
  const pageKey = useCurrentPage()?.key ?? path;
  const page = useRef<HTMLDivElement>(null);
  const navigation = useNavigationType();
  // The region stays in the document when the page changes, so each new page must be scrolled to its top.
  const lastKey = useRef(pageKey);
  const startAtTop = useEffectEvent(() => {
    // The first page is already at its top. Setting `scrollTop` would only make the browser compute the layout twice.
    if (lastKey.current === pageKey) return;
    lastKey.current = pageKey;
    page.current!.parentElement!.scrollTop = 0;
    // If the whole document scrolls, the browser itself restores the position after Back.
    if (navigation !== 'POP') document.documentElement.scrollTop = 0;
    // Focus the new page, so that Tab continues in it, and not in the rest of the sidebar.
    if (!document.activeElement?.closest(`#vl-main, ${layers}`))
      page.current!.parentElement!.focus({ preventScroll: true });
  });
  useLayoutEffect(() => startAtTop(), [pageKey]);
  return (
    <main
      ref={swipe?.ref}
      id="vl-main"
      tabIndex={-1}
      data-shell={mode}
      className={cn(
        'vl-main min-h-0 min-w-0 flex-1 outline-none mt-[var(--vl-notice-room,0px)]',
        className,
      )}
    >
      <div
        key={pageKey}
        ref={page}
        data-slid={swipe?.slidTo === path || undefined}
        className="flex h-full flex-col transition-opacity duration-220 motion-reduce:transition-none starting:not-data-slid:opacity-0"
      >
        <Outlet />
      </div>
    </main>
  );
}
