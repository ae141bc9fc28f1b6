import { onUserAct } from '#ui/environment/onUserAct.ts';

/**
 * The number of frames without movement after which scrolling counts as finished. It is high, because a long list may
 * need some frames to measure its rows before it moves the element.
 */
const stillFrames = 30;
/** The limit for repeated scrolling, in case other code scrolls the page, too. */
const mostTries = 10;

const nextFrame = () => new Promise(requestAnimationFrame);

let newest: AbortController | undefined;

/**
 * Scrolls to an element. A long list may move the element while it measures its rows, so this is repeated until the
 * element stays in place or the user interacts with the page.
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
