import { onUserAct } from '#ui/environment/onUserAct.ts';

/** Rows that come into view are measured until the scrolling has come to rest, which takes some frames. */
const stillFrames = 30;
/** Whatever else scrolls the page has the last word. */
const mostTries = 10;

const nextFrame = () => new Promise(requestAnimationFrame);

let newest: AbortController | undefined;

/** Scrolls to an element, and again when long lists move it as their rows are measured. Whatever the user does ends it. */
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
