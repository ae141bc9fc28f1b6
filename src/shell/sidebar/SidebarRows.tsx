import type { ListProps } from '#ui/list/listProps.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';

const mostInPage = 50;

/** Few users have so many that the start should wait for it. */
const LongList = lazyPart(
  'long list',
  async () => (await import('#ui/list/WindowedList.tsx')).WindowedList,
  FirstRows,
);

/** What is in view until the whole list has come. */
function FirstRows({ items, itemKey, renderItem }: ListProps<unknown>) {
  return items
    .slice(0, mostInPage)
    .map((item, index) => <div key={itemKey(item, index)}>{renderItem(item, index)}</div>);
}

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
