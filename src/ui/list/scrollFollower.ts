import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

/** The edge of a list at which new rows appear. */
export type ScrollEdge = 'start' | 'end';

/** Whether text in the element is selected. The element must not scroll then, so that the user can go on selecting. */
function isMarked(element: HTMLElement): boolean {
  const selection = element.ownerDocument.getSelection();
  return selection?.isCollapsed === false && selection.containsNode(element, true);
}

/** Keeps an element scrolled to its newest edge until the user scrolls away. */
export function scrollFollower(
  getElement: () => HTMLElement | null,
  edge: ScrollEdge,
  report: (following: boolean) => void,
) {
  let following = true;
  let wasEmpty = false;
  let lastTop = 0;
  /** Height of the content when the current smooth scroll began. Undefined if no smooth scroll is running. */
  let smoothFor: number | undefined;
  /** Set while a scroll to the newest edge is scheduled for the next frame. */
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

  /**
   * Scrolls to the newest edge in the next frame. Reading the height right after a change would force the browser to do
   * an additional layout.
   */
  function jumpWithNextFrame(element: HTMLElement) {
    if (isBehind) return;
    isBehind = true;
    // Use the window of the element. The element may be in a floating window, which is still rendered while the page is
    // hidden.
    element.ownerDocument.defaultView?.requestAnimationFrame(() => {
      isBehind = false;
      if (following && smoothFor === undefined) keepUp(element);
    });
  }

  function glide(element: HTMLElement) {
    // If there is no distance to scroll, the browser fires no scroll event, and `smoothFor` would never be reset.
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
      // The distance to the edge has grown because of new content, not because the user has scrolled.
      if (following && !isLeaving && smoothFor === undefined) return;
      const atEdge = way <= 30;
      // Right after the user has begun to scroll away, the edge is still near. Don't follow again until they scroll
      // back.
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
      // Selected text would stop the list from following, so remove the selection.
      if (isMarked(element)) element.ownerDocument.getSelection()!.removeAllRanges();
      glide(element);
    },

    stop() {
      smoothFor = undefined;
      following = false;
    },

    /**
     * Called when the size of the content has changed. The layout is up to date then, so the list can scroll without
     * waiting for the next frame.
     */
    contentResized() {
      const element = getElement();
      if (element && following && !wasEmpty && smoothFor === undefined) keepUp(element);
    },

    /** Called after every change of the content. */
    contentChanged(empty: boolean) {
      const element = getElement();
      // With scroll anchoring, the browser keeps the visible rows in place. When the oldest rows are removed, that
      // would look as if the user had scrolled away. So turn it off while following.
      if (element) element.style.overflowAnchor = following ? 'none' : '';
      if (empty) {
        if (!wasEmpty && element) element.scrollTop = 0;
        smoothFor = undefined;
        follow(true);
      } else if (following && element) {
        if (smoothFor === undefined) jumpWithNextFrame(element);
        // The content has grown during the smooth scroll, so scroll on to the new edge.
        else if (smoothFor !== element.scrollHeight) glide(element);
      } else if (element && wayTo(element) > 30) {
        // The newest rows are now out of view, but no scroll event will report that.
        report(false);
      }
      wasEmpty = empty;
    },
  };
}
