import { useImperativeHandle, useRef } from 'react';
import type { ListProps } from './listProps.ts';
import { RowContent } from './RowContent.tsx';

interface GroupedListProps<Item> extends ListProps<Item> {
  /**
   * Returns the number of the group to which an item belongs. The numbers must rise along the list, and an item must
   * keep its group when the list changes.
   */
  groupOf: (item: Item) => number;
  /** Estimated height of a row in pixels, used until the browser has laid out the row. */
  expectedHeight: number;
}

/**
 * A list that mounts all its rows, but lets the browser skip the layout of groups far from the view. With single rows
 * in place of groups, the browser would have to watch each row in every frame of a scroll.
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
    // In a flex container, the margins of neighbouring groups don't collapse.
    <div ref={list} className="flex flex-col">
      {groups.map(({ group, rows }) => (
        <div
          key={group}
          // `scrollPosition.ts` finds the groups by this attribute, to store the scroll position relative to a row.
          data-long-list=""
          // The browser cuts off what a group paints outside its box, such as the frame around an edited row. The
          // padding makes the box larger, and the margin keeps the rows in place.
          className="-my-[3px] py-[3px]"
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
