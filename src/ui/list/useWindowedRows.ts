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
  /** Space in pixels that replaces the unmounted rows above this row. */
  gapAbove?: number;
}

/**
 * Number of rows that are mounted together while scrolling. A higher number makes single frames slower, a lower number
 * makes more work in total: scrolling takes 40% more processor time if each row is mounted alone.
 */
const groupSize = 4;

interface WindowedRowsOptions extends Omit<Options, ScrollOptions | 'onChange'> {
  /** Undefined if the window scrolls. */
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

/**
 * Returns the rows to mount. The browser lays them out one below the other, so only the gaps between them need a size.
 */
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

/** Whether all rows in view are mounted, and `beyond` more rows at each end. */
function coversView({ range, options }: Rows, drawn: DrawnRow[], beyond: number): boolean {
  if (!range) return true;
  const first = Math.max(0, range.startIndex - beyond);
  const last = Math.min(options.count - 1, range.endIndex + beyond);
  return drawn.filter(({ index }) => index >= first && index <= last).length > last - first;
}

/** Whether the total height must be exact, because the list isn't scrolling or its end is near the view. */
function needsExactHeight({ range, isScrolling, options }: Rows): boolean {
  const endsInPage = range !== null && range.endIndex + options.overscan >= options.count - 1;
  return !isScrolling || endsInPage;
}

/** Renders the list again only if other rows have to be mounted, and not after every measurement. */
function windowedRows(redraw: () => void) {
  let drawn: DrawnRow[] = [];
  let drawnHeight = 0;
  let isMeasuring = false;

  function onChange(rows: Rows, whileScrolling: boolean): void {
    const isExact = needsExactHeight(rows);
    if (!isExact && coversView(rows, drawn, Math.max(1, rows.options.overscan - groupSize))) return;
    const next = drawnRows(rows);
    const isSame =
      next.length === drawn.length && next.every((row, index) => isSameRow(row, drawn[index]));
    if (isSame && !(isExact && rows.getTotalSize() !== drawnHeight)) return;
    // Render at once if a row in view is missing. Rows beyond the view can wait until the frame is painted.
    if (whileScrolling && !isMeasuring && !coversView(rows, drawn, 0)) flushSync(redraw);
    else redraw();
  }

  let rows: Rows | undefined;
  return {
    update(options: Omit<Options, 'onChange'>) {
      const all = { ...options, onChange };
      if (rows) rows.setOptions(all);
      else rows = new Virtualizer(all);
      // Keep the old height while scrolling, so that the browser needn't lay out the elements around the list again.
      const height = needsExactHeight(rows) ? rows.getTotalSize() : drawnHeight;
      return { rows, shown: drawnRows(rows), height };
    },
    hasDrawn(shown: DrawnRow[], height: number) {
      drawn = shown;
      drawnHeight = height;
      rows!._willUpdate();
    },
    measure(row: HTMLElement | null) {
      isMeasuring = true;
      rows!.measureElement(row);
      isMeasuring = false;
    },
    mount: () => rows!._didMount(),
  };
}

/** Returns which rows of a long list to mount. */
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
    // Force the layout of new rows between two frames, so that the next frame only has to paint them.
    const timer = setTimeout(() => (scrollParent ?? document.body).getBoundingClientRect());
    return () => clearTimeout(timer);
  });
  return { rows, shown, height, measure: list.measure };
}
