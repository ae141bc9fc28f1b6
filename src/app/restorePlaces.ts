import { onUserAct } from '#ui/environment/onUserAct.ts';
import { oncePerFrame } from '#ui/geometry/layoutChanges.ts';
import { approachPlace } from '#ui/list/scrollPosition.ts';
import type { Places } from './storedPlaces.ts';

/** How long to wait for the content that belongs to the stored positions. */
const longestWaitMs = 60_000;

/**
 * Scrolls to the stored positions as soon as the content is there. Stops when the user does anything, and then aborts
 * the signal `ended`.
 */
export function restorePlaces(places: Places) {
  const unreached = new Map(Object.entries(places));
  const approachInNextFrame = oncePerFrame(approach);
  const newContent = new MutationObserver(approachInNextFrame);
  const restoring = new AbortController();
  const timer = setTimeout(stop, longestWaitMs);

  function approach(): void {
    for (const [region, place] of unreached) {
      const [scroller] = document.getElementsByClassName(region);
      if (!scroller) continue;
      const before = scroller.scrollTop;
      if (!place || approachPlace(scroller, place)) unreached.delete(region);
      // The page may now scroll to a position of its own, so check again in the next frame.
      else if (scroller.scrollTop !== before) approachInNextFrame();
    }
    if (unreached.size === 0) stop();
  }
  function stop(): void {
    restoring.abort();
    newContent.disconnect();
    approachInNextFrame.cancel();
    clearTimeout(timer);
  }

  onUserAct(stop, restoring.signal);
  newContent.observe(document.body, { subtree: true, childList: true, attributeFilter: ['style'] });
  // The browser estimates the height of distant rows, and finds out the real one only when they come into view.
  document.addEventListener('contentvisibilityautostatechange', approachInNextFrame, {
    signal: restoring.signal,
    capture: true,
  });
  approach();
  return { stop, ended: restoring.signal };
}
