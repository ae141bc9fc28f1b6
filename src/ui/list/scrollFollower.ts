import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { followsNewest } from './scrollPosition.ts';

/** The edge of a list at which new rows appear. */
export type ScrollEdge = 'start' | 'end';

/** Up to this distance from the edge, the user sees the newest rows. */
const nearEdgePx = 30;

/**
 * Whether text in the element is selected. If so, the element must not scroll, because the user may still be selecting.
 */
function hasSelection(element: HTMLElement): boolean {
  const selection = element.ownerDocument.getSelection();
  return selection?.isCollapsed === false && selection.containsNode(element, true);
}

/** Keeps an element scrolled to the edge at which new rows appear, until the user scrolls away. */
export function scrollFollower(
  getElement: () => HTMLElement | null,
  edge: ScrollEdge,
  report: (following: boolean) => void,
) {
  let following = true;
  let wasEmpty = false;
  let lastTop = 0;
  /** Height of the content when the current smooth scroll began. Undefined if no smooth scroll is running. */
  let smoothScrollHeight: number | undefined;
  /** Set while a scroll to the newest rows is scheduled for the next frame. */
  let isScheduled = false;

  const distanceToEdge = ({ scrollTop, scrollHeight, clientHeight }: HTMLElement) =>
    edge === 'end' ? scrollHeight - clientHeight - scrollTop : scrollTop;
  const isNearEdge = (element: HTMLElement) => distanceToEdge(element) <= nearEdgePx;
  const edgeOf = (element: HTMLElement) => (edge === 'end' ? element.scrollHeight : 0);

  const isScrollingSmoothly = () => smoothScrollHeight !== undefined;

  function setFollowing(value: boolean) {
    following = value;
    report(value);
  }

  function jump(element: HTMLElement) {
    smoothScrollHeight = undefined;
    element.scrollTop = edgeOf(element);
    lastTop = element.scrollTop;
  }

  function keepUp(element: HTMLElement) {
    const isSelecting = hasSelection(element);
    if (!isSelecting) jump(element);
    report(!isSelecting || isNearEdge(element));
  }

  /**
   * Scrolls to the newest rows in the next frame, because reading the height at once would force an additional layout.
   */
  function jumpWithNextFrame(element: HTMLElement) {
    if (isScheduled) return;
    isScheduled = true;
    // Use the window of the element. The element may be in a floating window, which is still rendered while the page is
    // hidden.
    element.ownerDocument.defaultView?.requestAnimationFrame(() => {
      isScheduled = false;
      if (following && !isScrollingSmoothly()) keepUp(element);
    });
  }

  function scrollSmoothly(element: HTMLElement) {
    // Without a distance to scroll, the browser would fire no scroll event, and the smooth scroll would never end.
    if (distanceToEdge(element) < 1 || prefersReducedMotion()) return jump(element);
    smoothScrollHeight = element.scrollHeight;
    element.scrollTo({ top: edgeOf(element), behavior: 'smooth' });
  }

  return {
    onScroll() {
      const element = getElement();
      if (!element) return;
      const { scrollTop } = element;
      const isLeaving = edge === 'end' ? scrollTop < lastTop : scrollTop > lastTop;
      lastTop = scrollTop;
      if (isScrollingSmoothly()) {
        if (isNearEdge(element)) smoothScrollHeight = undefined;
        return;
      }
      // New content has increased the distance to the edge. The user hasn't scrolled away, so keep following.
      if (following && !isLeaving) return;
      // Right after the user has begun to scroll away, the edge is still near. Don't follow again until the user
      // scrolls back.
      const isStillNear = isNearEdge(element) && (following || !isLeaving);
      setFollowing(distanceToEdge(element) < 1 || isStillNear);
    },

    onWheelCapture({ deltaY }: { deltaY: number }) {
      const element = getElement();
      if (!element) return;
      const fits = element.scrollHeight <= element.clientHeight;
      const away = edge === 'end' ? deltaY < 0 : deltaY > 0;
      if (fits || away) smoothScrollHeight = undefined;
      setFollowing(fits || (following && !away));
    },

    followLatest() {
      const element = getElement();
      setFollowing(true);
      if (element) jump(element);
    },

    scrollToBottom() {
      const element = getElement();
      setFollowing(true);
      if (!element) return;
      // Selected text would stop the list from following, so remove the selection.
      if (hasSelection(element)) element.ownerDocument.getSelection()!.removeAllRanges();
      scrollSmoothly(element);
    },

    stop() {
      smoothScrollHeight = undefined;
      following = false;
    },

    /**
     * Called after the size of the content has changed. The layout is up to date at this time, so the list can scroll
     * at once.
     */
    contentResized() {
      const element = getElement();
      if (element && following && !wasEmpty && !isScrollingSmoothly()) keepUp(element);
    },

    contentChanged(empty: boolean) {
      const element = getElement();
      // Turn off the browser's scroll anchoring while following. When old rows are removed, anchoring would look as if
      // the user had scrolled away.
      if (element) element.style.overflowAnchor = following ? 'none' : '';
      element?.toggleAttribute(followsNewest, following);
      if (empty) {
        if (!wasEmpty && element) element.scrollTop = 0;
        smoothScrollHeight = undefined;
        setFollowing(true);
      } else if (following && element) {
        if (!isScrollingSmoothly()) jumpWithNextFrame(element);
        // The content has grown during the smooth scroll, so scroll on to the new edge.
        else if (smoothScrollHeight !== element.scrollHeight) scrollSmoothly(element);
      } else if (element && !isNearEdge(element)) {
        // The newest rows are now out of view, but no scroll event will report that.
        report(false);
      }
      wasEmpty = empty;
    },
  };
}
