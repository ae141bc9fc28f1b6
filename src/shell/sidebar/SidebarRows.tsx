import type { ListProps } from '#ui/list/listProps.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';

const maxPlainRows = 50;

/** Loads only when it is needed, because few users have so many rows. */
const LongList = lazyPart(
  'long list',
  async () => (await import('#ui/list/WindowedList.tsx')).WindowedList,
  FirstRows,
);

/** Shows the first rows until `LongList` has loaded. */
function FirstRows({ items, itemKey, renderItem }: ListProps<unknown>) {
  return items
    .slice(0, maxPlainRows)
    .map((item, index) => <div key={itemKey(item, index)}>{renderItem(item, index)}</div>);
}

interface SidebarRowsProps<Item> extends Omit<ListProps<Item>, 'handleRef'> {
  /** Height of a row in pixels. */
  rowHeight: number;
  pinnedIndex?: number;
  /**
   * Number of rows including collapsed ones. Decides whether `LongList` is used, so that expanding rows doesn't replace
   * the list.
   */
  totalRows?: number;
}

/** Shows the rows of a list in the sidebar. If there are many, only those near the visible part are rendered. */
export function SidebarRows<Item>({
  rowHeight,
  pinnedIndex,
  totalRows,
  ...rows
}: SidebarRowsProps<Item>) {
  const { items, itemKey, renderItem } = rows;
  if ((totalRows ?? items.length) > maxPlainRows) {
    return (
      <li>
        <LongList
          {...(rows as ListProps<unknown>)}
          expectedHeight={rowHeight}
          pinnedIndex={pinnedIndex}
        />
      </li>
    );
  }
  return items.map((item, index) => <li key={itemKey(item, index)}>{renderItem(item, index)}</li>);
}
