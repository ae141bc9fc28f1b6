import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

/** The edge of a list at which new rows appear. */
export type ScrollEdge = 'start' | 'end';

/** Whoever marks text needs it to stand still. */
function isMarked(element: HTMLElement): boolean {
  const selection = element.ownerDocument.getSelection();
  return selection?.isCollapsed === false && selection.containsNode(element, true);
}

/** Keeps an element scrolled to its newest edge until the user leaves it. */
export function scrollFollower(
  getElement: () => HTMLElement | null,
  edge: ScrollEdge,
  report: (following: boolean) => void,
) {
  let following = true;
  let wasEmpty = false;
  let lastTop = 0;
  /** While a smooth scroll is on its way, the height of the content that it set out for. */
  let smoothFor: number | undefined;
  /** The content has grown, and the next frame moves to its edge. */
  let isBehind = false;

  const wayTo = ({ scrollTop, scrollHeight, clientHeight }: HTMLElement) =>
    edge === 'end' ? scrollHeight - clientHeight - scrollTop : scrollTop;
  const edgeOf = (element: HTMLElement) => (edge === 'end' ? element.scrollHeight : 0);

  function follow(value: boolean) {
    following = value;
    report(value);
  }

  function jump(element: HTMLElement) {
    smoothFor = undefined;
    element.scrollTop = edgeOf(element);
    lastTop = element.scrollTop;
  }

  function keepUp(element: HTMLElement) {
    const standsStill = isMarked(element);
    if (!standsStill) jump(element);
    report(!standsStill || wayTo(element) <= 30);
  }

  /** Whoever asks for the height right after a change makes the page lay itself out once more than it is drawn. */
  function jumpWithNextFrame(element: HTMLElement) {
    if (isBehind) return;
    isBehind = true;
    // The element may float in a window of its own, which is drawn while the page is hidden.
    element.ownerDocument.defaultView?.requestAnimationFrame(() => {
      isBehind = false;
      if (following && smoothFor === undefined) keepUp(element);
    });
  }

  function glide(element: HTMLElement) {
    // Without a way to go no scroll event would ever end it.
    if (wayTo(element) < 1 || prefersReducedMotion()) return jump(element);
    smoothFor = element.scrollHeight;
    element.scrollTo({ top: edgeOf(element), behavior: 'smooth' });
  }

  return {
    onScroll() {
      const element = getElement();
      if (!element) return;
      const way = wayTo(element);
      const { scrollTop } = element;
      const isLeaving = edge === 'end' ? scrollTop < lastTop : scrollTop > lastTop;
      lastTop = scrollTop;
      // The way that has just been added is none that the user went.
      if (following && !isLeaving && smoothFor === undefined) return;
      const atEdge = way <= 30;
      // Whoever has just turned away is still near for a moment, and must not be taken back.
      if (smoothFor === undefined) return follow(way < 1 || (atEdge && (following || !isLeaving)));
      if (atEdge) smoothFor = undefined;
    },

    onWheelCapture({ deltaY }: { deltaY: number }) {
      const element = getElement();
      if (!element) return;
      const fits = element.scrollHeight <= element.clientHeight;
      const away = edge === 'end' ? deltaY < 0 : deltaY > 0;
      if (fits || away) smoothFor = undefined;
      follow(fits || (following && !away));
    },

    followLatest() {
      const element = getElement();
      follow(true);
      if (element) jump(element);
    },

    scrollToBottom() {
      const element = getElement();
      follow(true);
      if (!element) return;
      // Whoever goes on is done with what they have marked.
      if (isMarked(element)) element.ownerDocument.getSelection()!.removeAllRanges();
      glide(element);
    },

    stop() {
      smoothFor = undefined;
      following = false;
    },

    /** For whoever watches the size of the content, which has just been laid out. */
    contentResized() {
      const element = getElement();
      if (element && following && !wasEmpty && smoothFor === undefined) keepUp(element);
    },

    /** Called after every change of the content. */
    contentChanged(empty: boolean) {
      const element = getElement();
      // A browser holds on to the rows in sight. When the oldest ones go, that would look as if the user turned away.
      if (element) element.style.overflowAnchor = following ? 'none' : '';
      if (empty) {
        if (!wasEmpty && element) element.scrollTop = 0;
        smoothFor = undefined;
        follow(true);
      } else if (following && element) {
        if (smoothFor === undefined) jumpWithNextFrame(element);
        // What grew meanwhile moved the edge away from where the scroll would end.
        else if (smoothFor !== element.scrollHeight) glide(element);
      } else if (element && wayTo(element) > 30) {
        // Without a scroll nothing else tells that the newest rows have gone out of sight.
        report(false);
      }
      wasEmpty = empty;
    },
  };
}
