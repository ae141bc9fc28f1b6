import { useLayoutEffect } from 'react';
import { useLocation, useNavigationType } from 'react-router';
import { followsNewest, readScrollPosition } from '#ui/list/scrollPosition.ts';
import { scrollRegions } from '#ui/page/scrollRegions.ts';
import { restorePlaces } from './restorePlaces.ts';
import { readPlaces, storePlaces } from './storedPlaces.ts';

/** The page has stopped scrolling if it hasn't moved for this time. */
const restsAfterMs = 150;

/** Restores the scroll positions of a page after the user has gone back, and after a reload. */
export function useScrollRestoration(): void {
  const { key, pathname } = useLocation();
  const isReturn = useNavigationType() === 'POP';
  const entry = `${key} ${pathname}`;

  useLayoutEffect(() => {
    const unstoredRegions = new Set<Element>();
    let timer: ReturnType<typeof setTimeout>;
    function storeNow(): void {
      const regionsOnPage = [...unstoredRegions].filter(({ isConnected }) => isConnected);
      unstoredRegions.clear();
      if (regionsOnPage.length === 0) return;
      const positionOf = (region: Element) =>
        region.hasAttribute(followsNewest) ? null : readScrollPosition(region);
      storePlaces(
        entry,
        Object.fromEntries(regionsOnPage.map((region) => [region.className, positionOf(region)])),
      );
    }
    function storeSoon(): void {
      clearTimeout(timer);
      timer = setTimeout(storeNow, restsAfterMs);
    }
    // Don't store positions while the page is still scrolling to the stored ones.
    const isRestoring = () => restoring && !restoring.ended.aborted;
    function addScrolled({ target }: Event): void {
      if (!(target instanceof Element) || !target.matches(scrollRegions) || isRestoring()) return;
      unstoredRegions.add(target);
      storeSoon();
    }
    function addAllRegions(): void {
      for (const region of document.querySelectorAll(scrollRegions)) unstoredRegions.add(region);
    }
    function storeAllNow(): void {
      // Right after the user has scrolled, the browser may not have fired `scroll` yet.
      if (!isRestoring()) addAllRegions();
      storeNow();
    }
    document.addEventListener('scroll', addScrolled, { capture: true, passive: true });
    window.addEventListener('pagehide', storeAllNow);

    const places = isReturn ? readPlaces(entry) : undefined;
    const restoring = places && restorePlaces(places);
    // Elements such as a sidebar keep their position when a page is opened, so store the position for the new page,
    // too.
    if (!isReturn) {
      addAllRegions();
      storeSoon();
    }
    return () => {
      document.removeEventListener('scroll', addScrolled, true);
      window.removeEventListener('pagehide', storeAllNow);
      clearTimeout(timer);
      restoring?.stop();
    };
    // `isReturn` only changes together with the entry.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [entry]);
}
