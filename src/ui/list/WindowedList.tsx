import { defaultRangeExtractor, type Range, type Virtualizer } from '@tanstack/react-virtual';
import {
  type Key,
  memo,
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useImperativeHandle,
  useRef,
} from 'react';
import type { ListProps } from './listProps.ts';
import { RowContent } from './RowContent.tsx';
import { rowTops } from './scrollPosition.ts';
import { useKeptRows } from './useKeptRows.ts';
import { useListLayout } from './useListLayout.ts';
import { type DrawnRow, useWindowedRows } from './useWindowedRows.ts';

const usualHeight = 100;

export interface WindowedListProps<Item> extends ListProps<Item> {
  label?: string;
  /** Indexes of the rows that stay mounted when they are scrolled out of view. */
  pinnedIndex?: number | readonly number[];
  /** Estimated height of a row in pixels, used until the row has been measured. */
  expectedHeight?: number | ((item: Item) => number);
  /** Number of rows that are mounted beyond each end of the view. */
  overscan?: number;
}

/** A list of any length that mounts only the rows near the view. */
export function WindowedList<Item>({
  label,
  items,
  itemKey,
  renderItem,
  handleRef,
  pinnedIndex = -1,
  expectedHeight = usualHeight,
  overscan = 12,
}: WindowedListProps<Item>) {
  const list = useRef<HTMLDivElement>(null);
  const { keptRows, copied, listeners } = useKeptRows(list);
  const { ready, scrollParent, margin } = useListLayout(list);

  // Keep the same function between renders, because the virtualizer calculates the positions of all rows again when
  // `getItemKey` changes.
  const getItemKey = useCallback(
    (index: number) => itemKey(items[index]!, index) as string | number,
    [items, itemKey],
  );
  const { rows, shown, height, measure } = useWindowedRows({
    enabled: ready,
    scrollParent,
    scrollMargin: margin,
    count: items.length,
    getItemKey,
    estimateSize: (index) =>
      typeof expectedHeight === 'number' ? expectedHeight : expectedHeight(items[index]!),
    measureElement: rowHeight,
    overscan,
    rangeExtractor(range: Range) {
      // Keep the first and the last row mounted, so that the Home and End keys can always focus them.
      const keptIndexes = [0, range.count - 1, pinnedIndex, keptRows].flat();
      const mounted = [...defaultRangeExtractor(range), ...keptIndexes];
      return [...new Set(mounted)]
        .filter((row) => row >= 0 && row < range.count)
        .toSorted((one, other) => one - other);
    },
  });

  useEffect(() => {
    if (ready) rowTops.set(list.current!, (row) => rows.measurementsCache[row]?.start);
  }, [rows, ready]);

  useScrollHandle(handleRef, list, rows, ready);

  return (
    <div
      ref={list}
      role="list"
      aria-label={label}
      data-long-list=""
      data-windowed-list=""
      style={{
        display: 'flow-root',
        overflowAnchor: 'none',
        height: ready ? height : usualHeight,
      }}
      {...listeners}
    >
      {withAllBetween(shown, copied, getItemKey).map(({ key, index, gapAbove }) => (
        <Row
          key={key}
          item={items[index]}
          index={index}
          count={items.length}
          gapAbove={gapAbove}
          render={renderItem as RenderAny}
          measure={copied.length > 0 ? undefined : measure}
        />
      ))}
    </div>
  );
}

/** Lets other code scroll to a row. Before the list is ready, the request waits. */
function useScrollHandle(
  handleRef: ListProps<never>['handleRef'],
  list: RefObject<HTMLDivElement | null>,
  rows: Virtualizer<HTMLElement, HTMLElement>,
  ready: boolean,
): void {
  const awaitedIndex = useRef<number>(undefined);
  useImperativeHandle(
    handleRef,
    () => ({
      element: () => list.current,
      scrollToIndex(index) {
        if (ready) rows.scrollToIndex(index, { align: 'center' });
        else awaitedIndex.current = index;
      },
    }),
    [list, rows, ready],
  );
  useEffect(() => {
    if (!ready || awaitedIndex.current === undefined) return;
    rows.scrollToIndex(awaitedIndex.current, { align: 'center' });
    awaitedIndex.current = undefined;
  }, [rows, ready]);
}

/** Adds all rows between the first and the last selected row to the mounted rows. */
function withAllBetween(
  rows: DrawnRow[],
  [first, last]: readonly number[],
  keyOf: (index: number) => Key,
): DrawnRow[] {
  if (first === undefined || last === undefined) return rows;
  const between = Array.from({ length: last - first }, (_, index) => first + index + 1);
  return [
    ...rows.filter(({ index }) => index <= first),
    ...between.map((index) => ({ key: keyOf(index), index })),
    ...rows.filter(({ index }) => index > last),
  ];
}

type RenderAny = (item: unknown, index: number) => ReactNode;

interface RowProps {
  item: unknown;
  index: number;
  render: RenderAny;
  count: number;
  gapAbove?: number;
  /** Undefined while additional rows are mounted to copy a selection. */
  measure?: (row: HTMLElement | null) => void;
}

/** Scrolling renders the list again. `memo` limits this to the rows that are new. */
const Row = memo(function Row({ count, gapAbove, measure, ...content }: RowProps) {
  return (
    <div
      ref={measure}
      role="listitem"
      data-index={content.index}
      aria-posinset={content.index + 1}
      aria-setsize={count}
      style={{ display: 'flow-root', marginTop: gapAbove }}
    >
      <RowContent {...content} />
    </div>
  );
});

function rowHeight(
  row: HTMLElement,
  entry: ResizeObserverEntry | undefined,
  rows: Virtualizer<HTMLElement, HTMLElement>,
): number {
  // The rows of a hidden tab have a height of 0, which would move the content of the visible tab. So return the last
  // known height.
  if (row.getClientRects().length === 0)
    return rows.measurementsCache[rows.indexFromElement(row)]?.size ?? usualHeight;
  return entry?.borderBoxSize[0]?.blockSize ?? row.getBoundingClientRect().height;
}
