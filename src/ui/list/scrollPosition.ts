/** The scroll position of an element. In a long list, it is relative to a row. */
export interface ScrollPosition {
  /** In pixels from the top of the row, or from the top of the content if `row` is undefined. */
  top: number;
  /**
   * Index of the row at the upper edge of the view. Pixels alone aren't enough, because the heights of rows are only
   * estimated until the rows are rendered.
   */
  row?: number;
  /** Index of the list that contains the row, if the element contains several long lists. */
  list?: number;
}

/** The attribute of an element that keeps itself scrolled to its newest rows. */
export const followsNewest = 'data-follows-newest';

/**
 * For each windowed list, a function that returns the distance from the top of the scrolling content to a row, in
 * pixels.
 */
export const rowTops = new WeakMap<Element, (row: number) => number | undefined>();

const longListsIn = (scroller: Element) =>
  [...scroller.querySelectorAll('[data-long-list]')].filter(
    (list) => list.getClientRects().length > 0,
  );

const edgeOf = (scroller: Element) => scroller.getBoundingClientRect().top + scroller.clientTop;

export function readScrollPosition(scroller: Element): ScrollPosition {
  const edge = edgeOf(scroller);
  const isAtEdge = (element: Element): boolean => {
    const { top, bottom } = element.getBoundingClientRect();
    return top <= edge && bottom > edge;
  };
  for (const [list, element] of longListsIn(scroller).entries()) {
    // Skip lists outside the view, because reading the positions of their rows would force the browser to lay out the
    // rows.
    if (!isAtEdge(element)) continue;
    const index = [...element.children].findIndex(isAtEdge);
    const row = element.children[index] as HTMLElement | undefined;
    if (row)
      return {
        top: edge - row.getBoundingClientRect().top,
        row: Number(row.dataset.index ?? index),
        list,
      };
  }
  return { top: scroller.scrollTop };
}

const drawnRow = (list: Element, row: number): Element | null | undefined =>
  list.hasAttribute('data-windowed-list')
    ? list.querySelector(`:scope > [data-index="${row}"]`)
    : list.children[row];

/**
 * Returns where a row begins in the scrolling content. If the row hasn't been loaded yet, returns the end of the
 * content, because scrolling there loads more rows.
 */
function topOfRow(scroller: Element, list: Element, row: number): number {
  const drawn = drawnRow(list, row);
  if (!drawn) return rowTops.get(list)?.(row) ?? scroller.scrollHeight;
  return scroller.scrollTop + drawn.getBoundingClientRect().top - edgeOf(scroller);
}

/**
 * Scrolls towards a stored position, as far as the loaded rows allow. Returns whether the element was already there.
 */
export function approachPlace(scroller: Element, { top, row, list = 0 }: ScrollPosition): boolean {
  const listElement = row === undefined ? undefined : longListsIn(scroller)[list];
  if (row !== undefined && !listElement) return false;
  const target = top + (listElement ? topOfRow(scroller, listElement, row!) : 0);
  // Until the row is rendered, its position is only an estimate, and the scrolling isn't finished.
  if (Math.abs(scroller.scrollTop - target) < 2)
    return !listElement || Boolean(drawnRow(listElement, row!));
  scroller.scrollTop = target;
  return false;
}
