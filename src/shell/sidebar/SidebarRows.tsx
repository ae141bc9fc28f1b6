import type { ListProps } from '#ui/list/listProps.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';

const mostInPage = 50;

interface SidebarRowsProps<Item> extends Omit<ListProps<Item>, 'handleRef'> {
  /** In pixels. */
  rowHeight: number;
  pinnedIndex?: number;
  /** How many there are with those that are folded away: the same rows then stay in the page when these unfold. */
  mostRows?: number;
}

/** The rows of a list in the sidebar. Of many, only those near the view are in the page. */
export function SidebarRows<Item>({
  rowHeight,
  pinnedIndex,
  mostRows,
  ...rows
}: SidebarRowsProps<Item>) {
  const { items, itemKey, renderItem } = rows;
  if ((mostRows ?? items.length) > mostInPage) {
    return (
      <li>
        <WindowedList {...rows} expectedHeight={rowHeight} pinnedIndex={pinnedIndex} />
      </li>
    );
  }
  return items.map((item, index) => <li key={itemKey(item, index)}>{renderItem(item, index)}</li>);
}
