import { useLayoutEffect } from 'react';
import { useLocation, useNavigationType } from 'react-router';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { onUserAct } from '#ui/environment/onUserAct.ts';
import { oncePerFrame } from '#ui/geometry/layoutChanges.ts';
import {
  approachPlace,
  followsNewest,
  readScrollPosition,
  type ScrollPosition,
} from '#ui/list/scrollPosition.ts';
import { scrollRegions } from '#ui/page/scrollRegions.ts';

const mostEntries = 50;
/** The page has stopped scrolling if it hasn't moved for this time. */
const restsAfterMs = 150;
/** How long to wait for the content that belongs to the stored positions. */
const patienceMs = 60_000;

/**
 * Scroll positions by history entry, and by the class name of the scrolled element. Null if the element was following its
 * newest rows. There may be more of them when the user returns, and the element scrolls to them by itself.
 */
type Places = Record<string, Record<string, ScrollPosition | null>>;

const kept = storedRecord(
  'vorlane.scroll_places',
  (stored) => (isRecord(stored) ? (stored as Places) : {}),
  () => window.sessionStorage,
);

/** Stores scroll positions of a history entry. Without positions, the entry is removed. */
function keep(entry: string, changed?: Places[string]): void {
  const { [entry]: known, ...others } = kept.read();
  const entries = Object.entries(others);
  if (changed) entries.push([entry, { ...known, ...changed }]);
  kept.write(Object.fromEntries(entries.slice(-mostEntries)));
}

/**
 * React Router gives the first entry of each visit the key "default". So when an address is opened anew, remove the
 * positions of an earlier visit.
 */
function forgetEarlierVisit(): void {
  const [opening] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  if (opening?.type === 'navigate') keep(`default ${window.location.pathname}`);
}
forgetEarlierVisit();

/**
 * Scrolls to the stored positions as soon as the content is there. Stops when the user does anything, and then aborts
 * the signal `ended`.
 */
function restorePlaces(places: Places[string]) {
  const unreached = new Map(Object.entries(places));
  const approachSoon = oncePerFrame(approach);
  const newContent = new MutationObserver(approachSoon);
  const acts = new AbortController();
  const timer = setTimeout(stop, patienceMs);

  function approach(): void {
    for (const [region, place] of unreached) {
      const [scroller] = document.getElementsByClassName(region);
      if (!scroller) continue;
      const before = scroller.scrollTop;
      if (!place || approachPlace(scroller, place)) unreached.delete(region);
      // The page may now scroll to a position of its own, so check again in the next frame.
      else if (scroller.scrollTop !== before) approachSoon();
    }
    if (unreached.size === 0) stop();
  }
  function stop(): void {
    acts.abort();
    newContent.disconnect();
    approachSoon.cancel();
    clearTimeout(timer);
  }

  onUserAct(stop, acts.signal);
  newContent.observe(document.body, { subtree: true, childList: true, attributeFilter: ['style'] });
  // The browser estimates the height of distant rows, and finds out the real one only when they come into view.
  document.addEventListener('contentvisibilityautostatechange', approachSoon, {
    signal: acts.signal,
    capture: true,
  });
  approach();
  return { stop, ended: acts.signal };
}

/** Restores the scroll positions of a page after the user has gone back, and after a reload. */
export function useScrollRestoration(): void {
  const { key, pathname } = useLocation();
  const isReturn = useNavigationType() === 'POP';
  const entry = `${key} ${pathname}`;

  useLayoutEffect(() => {
    const scrolled = new Set<Element>();
    let timer: ReturnType<typeof setTimeout>;
    function keepNow(): void {
      const regionsOnPage = [...scrolled].filter(({ isConnected }) => isConnected);
      scrolled.clear();
      if (regionsOnPage.length === 0) return;
      const positionOf = (region: Element) =>
        region.hasAttribute(followsNewest) ? null : readScrollPosition(region);
      keep(
        entry,
        Object.fromEntries(regionsOnPage.map((region) => [region.className, positionOf(region)])),
      );
    }
    function keepSoon(): void {
      clearTimeout(timer);
      timer = setTimeout(keepNow, restsAfterMs);
    }
    // Don't store positions while the page is still scrolling to the stored ones.
    const isRestoring = () => restoring && !restoring.ended.aborted;
    function note({ target }: Event): void {
      if (!(target instanceof Element) || !target.matches(scrollRegions) || isRestoring()) return;
      scrolled.add(target);
      keepSoon();
    }
    function noteAll(): void {
      for (const region of document.querySelectorAll(scrollRegions)) scrolled.add(region);
    }
    function keepLast(): void {
      // Right after the user has scrolled, the browser may not have fired `scroll` yet.
      if (!isRestoring()) noteAll();
      keepNow();
    }
    document.addEventListener('scroll', note, { capture: true, passive: true });
    window.addEventListener('pagehide', keepLast);

    const places = isReturn ? kept.read()[entry] : undefined;
    const restoring = places && restorePlaces(places);
    // Elements such as a sidebar keep their position when a page is opened, so store the position for the new page,
    // too.
    if (!isReturn) {
      noteAll();
      keepSoon();
    }
    return () => {
      document.removeEventListener('scroll', note, true);
      window.removeEventListener('pagehide', keepLast);
      clearTimeout(timer);
      restoring?.stop();
    };
    // `isReturn` only changes together with the entry.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [entry]);
}
