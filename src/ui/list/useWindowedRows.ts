import {
  elementScroll,
  observeElementOffset,
  observeElementRect,
  observeWindowOffset,
  observeWindowRect,
  Virtualizer,
  type VirtualizerOptions,
  windowScroll,
} from '@tanstack/react-virtual';
import { type Key, useLayoutEffect, useReducer, useState } from 'react';
import { flushSync } from 'react-dom';

type Rows = Virtualizer<HTMLElement, HTMLElement>;
type Options = VirtualizerOptions<HTMLElement, HTMLElement>;
type ScrollOptions =
  | 'getScrollElement'
  | 'observeElementRect'
  | 'observeElementOffset'
  | 'scrollToFn';

export interface DrawnRow {
  key: Key;
  index: number;
  /** Holds the place of the rows above that are not drawn. */
  gapAbove?: number;
}

/** How many rows come and go together: more hold up a frame, fewer cost more in all. */
const groupSize = 4;

interface WindowedRowsOptions extends Omit<Options, ScrollOptions | 'onChange'> {
  /** None where the window scrolls. */
  scrollParent?: HTMLElement;
}

const inWindow = {
  getScrollElement: () => window,
  observeElementRect: observeWindowRect,
  observeElementOffset: observeWindowOffset,
  scrollToFn: windowScroll,
} as unknown as Pick<Options, ScrollOptions>;

const inElement = (element: HTMLElement): Pick<Options, ScrollOptions> => ({
  getScrollElement: () => element,
  observeElementRect,
  observeElementOffset,
  scrollToFn: elementScroll,
});

/** Rows follow each other as the page lays them out, so that only the gaps need a size. */
function drawnRows(rows: Rows): DrawnRow[] {
  const items = rows.getVirtualItems();
  return items.map(({ key, index, start }, place) => {
    const before = items[place - 1];
    if (!before) return { key, index, gapAbove: start - rows.options.scrollMargin };
    return { key, index, gapAbove: index === before.index + 1 ? undefined : start - before.end };
  });
}

const isSameRow = (one: DrawnRow, other?: DrawnRow): boolean =>
  one.key === other?.key &&
  one.index === other.index &&
  Math.abs((one.gapAbove ?? 0) - (other.gapAbove ?? 0)) < 0.1;

/** Whether the page holds what is in view, and some rows beyond it. */
function holdsView({ range, options }: Rows, drawn: DrawnRow[], beyond: number): boolean {
  if (!range) return true;
  const first = Math.max(0, range.startIndex - beyond);
  const last = Math.min(options.count - 1, range.endIndex + beyond);
  return drawn.filter(({ index }) => index >= first && index <= last).length > last - first;
}

/** While it scrolls past its middle, nobody sees where a list ends. */
function isAtRest({ range, isScrolling, options }: Rows): boolean {
  const endsInPage = range !== null && range.endIndex + options.overscan >= options.count - 1;
  return !isScrolling || endsInPage;
}

/** Draws rows again only when others are to be in the page, not for everything that is measured. */
function windowedRows(redraw: () => void) {
  let drawn: DrawnRow[] = [];
  let drawnHeight = 0;
  let measuring = false;

  function onChange(rows: Rows, whileScrolling: boolean): void {
    const rests = isAtRest(rows);
    if (!rests && holdsView(rows, drawn, Math.max(1, rows.options.overscan - groupSize))) return;
    const next = drawnRows(rows);
    const isSame =
      next.length === drawn.length && next.every((row, place) => isSameRow(row, drawn[place]));
    if (isSame && !(rests && rows.getTotalSize() !== drawnHeight)) return;
    // Rows beyond the view can wait until the frame is out.
    if (whileScrolling && !measuring && !holdsView(rows, drawn, 0)) flushSync(redraw);
    else redraw();
  }

  let rows: Rows | undefined;
  return {
    update(options: Omit<Options, 'onChange'>) {
      const all = { ...options, onChange };
      if (rows) rows.setOptions(all);
      else rows = new Virtualizer(all);
      // Without a new height, whatever is around the list needs no new layout.
      const height = isAtRest(rows) ? rows.getTotalSize() : drawnHeight;
      return { rows, shown: drawnRows(rows), height };
    },
    hasDrawn(shown: DrawnRow[], height: number) {
      drawn = shown;
      drawnHeight = height;
      rows!._willUpdate();
    },
    measure(row: HTMLElement | null) {
      measuring = true;
      rows!.measureElement(row);
      measuring = false;
    },
    mount: () => rows!._didMount(),
  };
}

/** Which rows of a long list are in the page. */
export function useWindowedRows({ scrollParent, ...options }: WindowedRowsOptions) {
  const [, redraw] = useReducer((times: number) => times + 1, 0);
  const [list] = useState(() => windowedRows(redraw));
  const { rows, shown, height } = list.update({
    ...options,
    ...(scrollParent ? inElement(scrollParent) : inWindow),
  });
  useLayoutEffect(() => list.mount(), [list]);
  useLayoutEffect(() => {
    list.hasDrawn(shown, height);
    if (!rows.isScrolling) return undefined;
    // New rows are laid out between two frames, and apart from their drawing, so that a frame need not wait for both.
    const timer = setTimeout(() => (scrollParent ?? document.body).getBoundingClientRect());
    return () => clearTimeout(timer);
  });
  return { rows, shown, height, measure: list.measure };
}
