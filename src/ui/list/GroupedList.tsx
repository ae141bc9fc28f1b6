import { useImperativeHandle, useRef } from 'react';
import type { ListProps } from './listProps.ts';
import { RowContent } from './RowContent.tsx';

interface GroupedListProps<Item> extends ListProps<Item> {
  /** Grows from row to row. A row stays in its group when others come or go, or it would be drawn anew. */
  groupOf: (item: Item) => number;
  /** What a row is taken to measure, in pixels, until it has been seen. */
  expectedHeight: number;
}

/**
 * A list with all its rows in the page, of which the browser lays out only the groups near the view. Each row by itself
 * would be one more thing to watch in every frame of a scroll.
 */
export function GroupedList<Item>({
  items,
  itemKey,
  renderItem,
  groupOf,
  expectedHeight,
  handleRef,
}: GroupedListProps<Item>) {
  const list = useRef<HTMLDivElement>(null);
  useImperativeHandle(
    handleRef,
    () => ({
      element: () => list.current,
      scrollToIndex: (index) =>
        list.current
          ?.querySelectorAll(':scope > * > *')
          [index]?.scrollIntoView({ block: 'center' }),
    }),
    [],
  );
  const groups: { group: number; rows: { item: Item; index: number }[] }[] = [];
  for (const [index, item] of items.entries()) {
    const group = groupOf(item);
    if (group > (groups.at(-1)?.group ?? -Infinity)) groups.push({ group, rows: [] });
    groups.at(-1)!.rows.push({ item, index });
  }
  return (
    <div ref={list}>
      {groups.map(({ group, rows }) => (
        <div
          key={group}
          // A reader's place is known by the group and the row in it.
          data-long-list=""
          style={{
            contentVisibility: 'auto',
            containIntrinsicBlockSize: `auto ${rows.length * expectedHeight}px`,
          }}
        >
          {rows.map(({ item, index }) => (
            <RowContent key={itemKey(item, index)} item={item} index={index} render={renderItem} />
          ))}
        </div>
      ))}
    </div>
  );
}
