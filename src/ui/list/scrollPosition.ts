/** How far something is scrolled. */
export interface ScrollPosition {
  /** In pixels; below the beginning of the row, where there is one. */
  top: number;
  /** The row at the upper edge of the view. Rows measure something else each time until they have been seen. */
  row?: number;
  /** Which of the long lists in it holds the row. */
  list?: number;
}

/** Where the rows of a long list begin, inside of what scrolls them. Also of those that are not in the page. */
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
    // The browser may have left out rows far from the view: to ask where they are would have it lay them all out.
    if (!isAtEdge(element)) continue;
    const place = [...element.children].findIndex(isAtEdge);
    const row = element.children[place] as HTMLElement | undefined;
    if (row)
      return {
        top: edge - row.getBoundingClientRect().top,
        row: Number(row.dataset.index ?? place),
        list,
      };
  }
  return { top: scroller.scrollTop };
}

const drawnRow = (list: Element, row: number): Element | null | undefined =>
  list.hasAttribute('data-windowed-list')
    ? list.querySelector(`:scope > [data-index="${row}"]`)
    : list.children[row];

/** Where a row begins. What has not been loaded yet comes when its reader comes near the end. */
function topOfRow(scroller: Element, list: Element, row: number): number {
  const drawn = drawnRow(list, row);
  if (!drawn) return rowTops.get(list)?.(row) ?? scroller.scrollHeight;
  return scroller.scrollTop + drawn.getBoundingClientRect().top - edgeOf(scroller);
}

/** Goes towards the place as far as the page has come. Tells whether it was there already. */
export function approachPlace(scroller: Element, { top, row, list = 0 }: ScrollPosition): boolean {
  const holder = row === undefined ? undefined : longListsIn(scroller)[list];
  if (row !== undefined && !holder) return false;
  const target = top + (holder ? topOfRow(scroller, holder, row!) : 0);
  // Where a row begins is a guess until it is drawn.
  if (Math.abs(scroller.scrollTop - target) < 2) return !holder || Boolean(drawnRow(holder, row!));
  scroller.scrollTop = target;
  return false;
}
