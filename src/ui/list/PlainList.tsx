/*
 * Renders the rows as direct children of one div, in item order, so that the scroll handle can
 * find a row by its position among the children.
 */
import { useImperativeHandle, useRef } from 'react';
import { isLongList, type ListProps } from './listProps.ts';
import { RowContent } from './RowContent.tsx';

/** A list that mounts all its rows. For many rows, use `WindowedList`. */
export function PlainList<Item>({ items, itemKey, renderItem, handleRef }: ListProps<Item>) {
  const list = useRef<HTMLDivElement>(null);
  // The handle reads the ref at each call, so it can be created once, without dependencies.
  useImperativeHandle(
    handleRef,
    () => ({
      element: () => list.current,
      scrollToIndex: (index) => list.current?.children[index]?.scrollIntoView({ block: 'center' }),
    }),
    [],
  );
  return (
    <div ref={list} data-long-list={isLongList(items) ? '' : undefined}>
      {items.map((item, index) => (
        <RowContent key={itemKey(item, index)} item={item} index={index} render={renderItem} />
      ))}
    </div>
  );
}
