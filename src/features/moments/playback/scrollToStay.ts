import { nextFrame } from '#base/nextFrame.ts';
import { onUserAct } from '#ui/environment/onUserAct.ts';

/**
 * Scrolling has finished after this many frames without movement. A long list may need some frames to measure its rows.
 */
const stillFrames = 30;
/** The maximum number of attempts, in case other code scrolls the page, too. */
const mostTries = 10;

let newest: AbortController | undefined;

/**
 * Scrolls to an element, and repeats this until the element stays in place or the user interacts with the page. A long
 * list moves its elements while it measures its rows.
 */
export async function scrollToStay(
  element: HTMLElement,
  block: ScrollLogicalPosition,
): Promise<void> {
  newest?.abort();
  const way = new AbortController();
  newest = way;
  const { signal } = way;
  onUserAct(() => way.abort(), signal);

  const top = () => element.getBoundingClientRect().top;
  for (let tries = 0; tries < mostTries && !signal.aborted; tries++) {
    element.scrollIntoView({ block, behavior: 'instant' });
    const reached = top();
    let still = 0;
    while (still < stillFrames && !signal.aborted && Math.abs(top() - reached) < 1) {
      await nextFrame();
      still++;
    }
    if (still === stillFrames) break;
  }
  way.abort();
}
